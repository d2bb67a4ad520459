import { useMemo } from 'react';
import { unreadAtom, useAtomValue } from '@/core/state';
import {
  addUnreadCount,
  clearUnread,
  consumeUnread,
  getUnreadCount,
  setUnreadCount,
} from './unreadCounts';

const MAX_SHOWN_UNREAD_COUNT = 99;

export function useUnread() {
  const unread = useAtomValue(unreadAtom);
  return useMemo(() => {
    const total = unread.reduce((sum, { count }) => sum + count, 0);
    return {
      unread,
      addUnreadCount,
      setUnreadCount,
      clearUnread,
      consumeUnread,
      getUnreadCount,
      getTotalUnread: (): number | string =>
        total > MAX_SHOWN_UNREAD_COUNT ? `${MAX_SHOWN_UNREAD_COUNT}+` : total,
    };
  }, [unread]);
}
