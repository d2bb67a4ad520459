import { useRef, useState } from 'react';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { toggleFriend } from './toggleFriend';

/**
 * The selection contains either roles, in the order in which the user has selected them, or only
 * `EVERYONE_OPTION`.
 */
export function useRoleSelection(maxSelected: number, overLimitToast: string) {
  const [selection, setSelection] = useState<RoleSummary[]>([]);
  // A ref changes immediately, but `selection` only with the next render. Use the ref so that a
  // quick second press does not start from an old selection.
  const newestSelection = useRef(selection);

  const { toggle } = useStableCallbacks({
    toggle: (pressed: RoleSummary) => {
      const next = toggleFriend(newestSelection.current, pressed, maxSelected);
      if (!next) {
        toast.error(overLimitToast, { id: 'friend-limit' });
        return;
      }
      newestSelection.current = next;
      setSelection(next);
    },
  });
  return { selection, toggle };
}
