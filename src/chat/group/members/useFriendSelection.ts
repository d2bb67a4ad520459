import { useRef, useState } from 'react';
import type { PickedRole } from '@/model';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { toggleFriend } from './toggleFriend';

/**
 * Stores the selected roles in the order of their selection. `toggle` is the same function in each
 * render.
 */
export function useFriendSelection(maxFriends: number, overLimitToast: string) {
  const [selection, setSelection] = useState<PickedRole[]>([]);
  // The newest selection. The state changes only with the next render, which is too late for a
  // quick second press.
  const newestSelection = useRef(selection);

  const { toggle } = useStableCallbacks({
    toggle: (pressed: PickedRole) => {
      const next = toggleFriend(newestSelection.current, pressed, maxFriends);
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
