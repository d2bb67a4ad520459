import type { MomentItem, MomentsNotification } from '@/model';

/** A comment concerns who wrote what it stands under: the answered comment, else the moment. */
function isToUser({ commentId }: MomentsNotification, moment: MomentItem, userId: string): boolean {
  if (!commentId) return moment.userId === userId;
  const comments = moment.comments ?? [];
  const comment = comments.find(({ id }) => id === commentId);
  if (!comment) return false;
  if (!comment.replyTo) return moment.userId === userId;
  return comments.find(({ id }) => id === comment.replyTo)?.userId === userId;
}

/** The likes and comments that concern the user, newest first. */
export function getRelevantNotifications(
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
      return notification.type === 'comment' && isToUser(notification, moment, userId);
    })
    .sort((one, other) => other.createdAt - one.createdAt);
}
