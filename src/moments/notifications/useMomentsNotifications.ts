import { useAtomValue } from 'jotai';
import { getServerTime } from '@/core/api/serverTime';
import { momentsInteractionLastSeenAtom, momentsLastSeenAtom, store } from '@/core/state';
import {
  interactionUnreadCountAtom,
  newMomentsCountAtom,
  relevantNotificationsAtom,
} from './unreadCounts';

export const markMomentsAsSeen = (): void => store.set(momentsLastSeenAtom, getServerTime());
export const markInteractionAsSeen = (): void =>
  store.set(momentsInteractionLastSeenAtom, getServerTime());

/** What the roles did in the feed, as far as it concerns the user. */
export function useMomentsNotifications() {
  const interactionUnreadCount = useAtomValue(interactionUnreadCountAtom);
  const newMomentsCount = useAtomValue(newMomentsCountAtom);
  return {
    notifications: useAtomValue(relevantNotificationsAtom),
    interactionUnreadCount,
    newMomentsCount,
    totalUnreadCount: interactionUnreadCount + newMomentsCount,
    markMomentsAsSeen,
    markInteractionAsSeen,
  };
}
