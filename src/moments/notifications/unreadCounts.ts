import { atom } from 'jotai';
import { getUserId } from '@/core/profile/storedIds';
import {
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
} from '@/core/state';
import type { MomentItem, MomentsNotification } from '@/model';

/*
 * The tab bar shows these counts, so browsers load this file with the first page. Each count is a
 * separate atom, so that the tab bar renders only when a count has changed, not after each like.
 */

/** Counts the notifications after a time. Null means that the user has not seen any yet. */
const countNotificationsSince = (
  notifications: readonly MomentsNotification[],
  seenAt: number | null,
): number => notifications.filter(({ createdAt }) => seenAt === null || createdAt > seenAt).length;

/**
 * Whether a comment is meant for the user: a reply to a comment of the user, or a comment on a
 * moment of the user.
 */
function isCommentForUser(
  { commentId }: MomentsNotification,
  moment: MomentItem,
  userId: string,
): boolean {
  // Without the comment's id, only comments on the user's own moments are certain.
  if (!commentId) return moment.userId === userId;
  const comments = moment.comments ?? [];
  const comment = comments.find(({ id }) => id === commentId);
  if (!comment) return false;
  if (!comment.replyTo) return moment.userId === userId;
  return comments.find(({ id }) => id === comment.replyTo)?.userId === userId;
}

/** Returns the likes and comments that are meant for the user, newest first. */
function getRelevantNotifications(
  notifications: readonly MomentsNotification[],
  moments: readonly MomentItem[],
  userId: string | undefined,
): MomentsNotification[] {
  if (!userId || notifications.length === 0) return [];
  const momentsById = new Map(moments.map((moment) => [moment.id, moment]));
  return notifications
    .filter((notification) => {
      const moment = momentsById.get(notification.momentId);
      if (!moment || notification.userId === userId) return false;
      if (notification.type === 'like') return moment.userId === userId;
      return notification.type === 'comment' && isCommentForUser(notification, moment, userId);
    })
    .sort((one, other) => other.createdAt - one.createdAt);
}

/**
 * The likes and comments that are meant for the user, newest first. The user's id is not an atom, but
 * each sign-in also replaces the notifications, so the result is never that of the previous user.
 */
export const relevantNotificationsAtom = atom((get) =>
  getRelevantNotifications(get(momentsNotificationsAtom), get(momentsAtom), getUserId()),
);

/** The number of likes and comments since the user last opened the list of notifications. */
export const interactionUnreadCountAtom = atom((get) =>
  countNotificationsSince(get(relevantNotificationsAtom), get(momentsInteractionLastSeenAtom)),
);

/**
 * The number of new moments since the user last opened the feed, including moments that were
 * deleted since.
 */
export const newMomentsCountAtom = atom((get) => {
  const userId = getUserId();
  const newMomentNotifications = get(momentsNotificationsAtom).filter(
    (notification) => notification.type === 'new_moment' && notification.userId !== userId,
  );
  return countNotificationsSince(newMomentNotifications, get(momentsLastSeenAtom));
});
