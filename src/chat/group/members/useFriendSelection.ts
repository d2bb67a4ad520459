import { useRef, useState } from 'react';
import type { PickedRole } from '@/model';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { toggleFriend } from './toggleFriend';

/** Keeps the selected roles, in the order of their selection. `toggle` is stable between renders. */
export function useFriendSelection(maxFriends: number, overLimitToast: string) {
  const [selection, setSelection] = useState<PickedRole[]>([]);
  // The state changes with the next render, and a quick second press may come before that.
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
