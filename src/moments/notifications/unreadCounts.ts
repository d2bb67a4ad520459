import { atom } from 'jotai';
import { getUserId } from '@/core/profile/storedIds';
import {
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
} from '@/core/state';
import type { MomentsNotification } from '@/model';
import { getRelevantNotifications } from './relevantNotifications';

/*
 * The tab bar shows these, so the file is part of the first page. As atoms of their own they draw
 * it anew only when a number has changed, and not with each like.
 */

const countSince = (notifications: readonly MomentsNotification[], seen: number | null): number =>
  seen === null
    ? notifications.length
    : notifications.filter(({ createdAt }) => createdAt > seen).length;

/** The likes and comments that concern the user, newest first. */
export const relevantNotificationsAtom = atom((get) =>
  getRelevantNotifications(get(momentsNotificationsAtom), get(momentsAtom), getUserId()),
);

export const interactionUnreadCountAtom = atom((get) =>
  countSince(get(relevantNotificationsAtom), get(momentsInteractionLastSeenAtom)),
);

/** Counts moments that are gone again, too, until the user looks at the feed. */
export const newMomentsCountAtom = atom((get) => {
  const userId = getUserId();
  const news = get(momentsNotificationsAtom).filter(
    (notification) => notification.type === 'new_moment' && notification.userId !== userId,
  );
  return countSince(news, get(momentsLastSeenAtom));
});
