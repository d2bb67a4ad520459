import { useCallback, useEffect, useRef, useState } from 'react';
import type { PickedRole } from '@/model';
import { toast } from '@/platform/toast';
import { toggleFriend } from './toggleFriend';

/** Who is ticked, in the order of ticking. */
export function useFriendSelection(maxFriends: number, overLimitToast: string) {
  const [selection, setSelection] = useState<PickedRole[]>([]);
  // A quick second press comes before the first one is drawn.
  const latest = useRef(selection);
  const limit = useRef({ maxFriends, overLimitToast });
  useEffect(() => {
    limit.current = { maxFriends, overLimitToast };
  });

  const toggle = useCallback((pressed: PickedRole) => {
    const next = toggleFriend(latest.current, pressed, limit.current.maxFriends);
    if (!next) {
      toast.error(limit.current.overLimitToast, { id: 'friend-limit' });
      return;
    }
    latest.current = next;
    setSelection(next);
  }, []);

  return { selection, toggle };
}
