import { useRef, useState } from 'react';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { EVERYONE_ID, toggleFriend } from './toggleFriend';

/**
 * Manages the roles that the user selects, in the order of their selection. The option "everyone"
 * replaces all other selected roles.
 */
export function useRoleSelection(maxFriends: number, overLimitToast: string) {
  const [selection, setSelection] = useState<RoleSummary[]>([]);
  // A ref changes immediately, but `selection` only with the next render. Use the ref so that a
  // quick second press does not start from an old selection.
  const newestSelection = useRef(selection);

  const { toggle } = useStableCallbacks({
    toggle: (pressed: RoleSummary) => {
      const next = toggleFriend(newestSelection.current, pressed, maxFriends);
      if (!next) {
        toast.error(overLimitToast, { id: 'friend-limit' });
        return;
      }
      newestSelection.current = next;
      setSelection(next);
    },
  });
  return { selection, isEveryoneSelected: selection[0]?.id === EVERYONE_ID, toggle };
}
