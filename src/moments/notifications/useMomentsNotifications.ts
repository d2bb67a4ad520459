import { getServerTime } from '@/core/api/serverTime';
import { getUserId } from '@/core/profile';
import {
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
  store,
  useAtomValue,
} from '@/core/state';
import type { MomentsNotification } from '@/model';
import {
  interactionUnreadCountAtom,
  newMomentsCountAtom,
  relevantNotificationsAtom,
} from './unreadCounts';

/** Deletes notifications that the app neither lists nor counts any more. */
function deleteOldNotifications(seenAt: number): void {
  // Without the user's id, no notification would count as listed, and all of them would be deleted.
  if (!getUserId()) return;
  const listedNotifications = new Set(store.get(relevantNotificationsAtom));
  const isCounted = ({ type, createdAt }: MomentsNotification) =>
    type === 'new_moment' && createdAt > seenAt;
  const allNotifications = store.get(momentsNotificationsAtom);
  const remaining = allNotifications.filter(
    (notification) => listedNotifications.has(notification) || isCounted(notification),
  );
  if (remaining.length < allNotifications.length) store.set(momentsNotificationsAtom, remaining);
}

export function markMomentsAsSeen(): void {
  const seenAt = getServerTime();
  store.set(momentsLastSeenAtom, seenAt);
  deleteOldNotifications(seenAt);
}

export const markInteractionAsSeen = (): void =>
  store.set(momentsInteractionLastSeenAtom, getServerTime());

/**
 * Returns the notifications about likes and comments, their unread count, and the number of new
 * moments.
 */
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
