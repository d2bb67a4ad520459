import { useSetAtom } from 'jotai';
import { useMemo } from 'react';
import { redDotAtom } from '@/core/state';
import type { FeatureWithRedDot } from '@/ui/kit/shared/RedDot';

/** Returns a function that hides the red dot of a new feature for good. */
export function useRedDot() {
  const setReadDots = useSetAtom(redDotAtom);
  return useMemo(
    () => ({
      markAsRead: (type: FeatureWithRedDot) =>
        setReadDots((readDots) => ({ ...readDots, [type]: true })),
    }),
    [setReadDots],
  );
}
