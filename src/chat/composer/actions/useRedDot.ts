import { useSetAtom } from 'jotai';
import { useMemo } from 'react';
import { redDotAtom } from '@/core/state';
import type { RedDotType } from '@/ui/kit/shared/RedDot';

/** The dot of a new feature goes for good once the user has seen the feature. */
export function useRedDot() {
  const setSeen = useSetAtom(redDotAtom);
  return useMemo(
    () => ({ markAsRead: (type: RedDotType) => setSeen((seen) => ({ ...seen, [type]: true })) }),
    [setSeen],
  );
}
