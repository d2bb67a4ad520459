import { getServerTime } from '@/core/api/serverTime';
import { atomStore, momentsNotificationsAtom } from '@/core/state';
import type { MomentsNotification } from '@/model';
import { createId } from '@/platform/ids';

type NewNotification = Omit<MomentsNotification, 'id' | 'createdAt'>;

/**
 * Max number of stored notifications. Without this limit, the list would keep growing for users who
 * never open the feed.
 */
const MAX_NOTIFICATIONS = 500;

/**
 * Adds a notification about something that a role did in the moments feed. Ignores repeated likes
 * of the same moment.
 */
export function addMomentNotification(newNotification: NewNotification): void {
  atomStore.set(momentsNotificationsAtom, (notifications) => {
    const isDuplicate =
      newNotification.type === 'like' &&
      notifications.some(
        ({ type, momentId, userId }) =>
          type === 'like' &&
          momentId === newNotification.momentId &&
          userId === newNotification.userId,
      );
    if (isDuplicate) return notifications;
    const notification = { ...newNotification, id: createId(), createdAt: getServerTime() };
    return [notification, ...notifications].slice(0, MAX_NOTIFICATIONS);
  });
}
