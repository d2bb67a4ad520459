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
 * The numbers of unread notifications in the tab bar. Browsers load this file with the first page,
 * because that page shows the tab bar. Each number is a separate atom, so that the tab bar
 * re-renders only when a number has changed, not after each like.
 */

/**
 * Counts the notifications that are newer than `seenAt`. Null means that the user has not seen any
 * notifications yet.
 */
const countNotificationsSince = (
  notifications: readonly MomentsNotification[],
  seenAt: number | null,
): number => notifications.filter(({ createdAt }) => seenAt === null || createdAt > seenAt).length;

/**
 * Whether a comment concerns the user. This is the case for replies to the user's comments, and for
 * comments on the user's moments.
 */
function isCommentForUser(
  { commentId }: MomentsNotification,
  moment: MomentItem,
  userId: string,
): boolean {
  // Without the comment's id, it is unknown whether the comment is a reply to the user. So only
  // include comments on the user's own moments.
  if (!commentId) return moment.userId === userId;
  const comments = moment.comments ?? [];
  const comment = comments.find(({ id }) => id === commentId);
  if (!comment) return false;
  if (!comment.replyTo) return moment.userId === userId;
  return comments.find(({ id }) => id === comment.replyTo)?.userId === userId;
}

/** Returns the likes and comments that concern the user, newest first. */
function getReceivedLikesAndComments(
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
 * The likes and comments that concern the user, newest first. `getUserId` does not read an atom,
 * but a sign-out clears the notifications, which updates this list.
 */
export const receivedLikesAndCommentsAtom = atom((get) =>
  getReceivedLikesAndComments(get(momentsNotificationsAtom), get(momentsAtom), getUserId()),
);

/** The number of likes and comments since the user last opened the list of notifications. */
export const unreadLikeAndCommentCountAtom = atom((get) =>
  countNotificationsSince(get(receivedLikesAndCommentsAtom), get(momentsInteractionLastSeenAtom)),
);

/**
 * The number of new moments (posts) since the user last opened the feed. Also counts posts that
 * were deleted in the meantime.
 */
export const newMomentsCountAtom = atom((get) => {
  const userId = getUserId();
  const newMomentNotifications = get(momentsNotificationsAtom).filter(
    (notification) => notification.type === 'new_moment' && notification.userId !== userId,
  );
  return countNotificationsSince(newMomentNotifications, get(momentsLastSeenAtom));
});
