import { getServerTime } from '@/core/api/serverTime';
import { getUserId } from '@/core/profile';
import {
  atomStore,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
} from '@/core/state';
import type { MomentsNotification } from '@/model';
import { receivedLikesAndCommentsAtom } from './unreadCounts';

/**
 * Deletes the notifications that are no longer needed. Keeps likes and comments that concern the
 * user, and new posts that the user has not seen.
 */
function deleteOldNotifications(seenAt: number): void {
  // Without the user's id, all notifications would look irrelevant and be deleted.
  if (!getUserId()) return;
  const relevantNotifications = new Set(atomStore.get(receivedLikesAndCommentsAtom));
  const isAboutUnseenMoment = ({ type, createdAt }: MomentsNotification) =>
    type === 'new_moment' && createdAt > seenAt;
  const allNotifications = atomStore.get(momentsNotificationsAtom);
  const remaining = allNotifications.filter(
    (notification) => relevantNotifications.has(notification) || isAboutUnseenMoment(notification),
  );
  if (remaining.length < allNotifications.length)
    atomStore.set(momentsNotificationsAtom, remaining);
}

/** Marks all posts of the feed as seen, and deletes the notifications that are no longer needed. */
export function markMomentsAsSeen(): void {
  const seenAt = getServerTime();
  atomStore.set(momentsLastSeenAtom, seenAt);
  deleteOldNotifications(seenAt);
}

/** Marks all likes and comments as seen. They stay in the list of notifications. */
export const markInteractionAsSeen = (): void =>
  atomStore.set(momentsInteractionLastSeenAtom, getServerTime());
