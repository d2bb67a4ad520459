import { getServerTime } from '@/core/api/serverTime';
import { momentsNotificationsAtom, store } from '@/core/state';
import type { MomentsNotification } from '@/model';
import { createId } from '@/platform/ids';

type News = Omit<MomentsNotification, 'id' | 'createdAt'>;

/** Who never opens the feed reads none of them. */
const MOST_KEPT = 500;

/** Tells the user what a role did in the moments feed. A like is told once. */
export function notifyOfMoment(news: News): void {
  store.set(momentsNotificationsAtom, (notifications) => {
    const isToldAlready =
      news.type === 'like' &&
      notifications.some(
        ({ type, momentId, userId }) =>
          type === 'like' && momentId === news.momentId && userId === news.userId,
      );
    if (isToldAlready) return notifications;
    const notification = { ...news, id: createId(), createdAt: getServerTime() };
    return [notification, ...notifications].slice(0, MOST_KEPT);
  });
}
