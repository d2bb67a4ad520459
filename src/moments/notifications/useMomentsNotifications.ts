import { getServerTime } from '@/core/api/serverTime';
import { getUserId } from '@/core/profile';
import {
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
  store,
  useAtomValue,
} from '@/core/state';
import {
  interactionUnreadCountAtom,
  newMomentsCountAtom,
  relevantNotificationsAtom,
} from './unreadCounts';

/** Deletes notifications that are neither listed nor counted any more. */
function forgetOldNews(seen: number): void {
  // Without a user id, all notifications would be deleted.
  if (!getUserId()) return;
  const listed = new Set(store.get(relevantNotificationsAtom));
  const known = store.get(momentsNotificationsAtom);
  const kept = known.filter(
    (news) => listed.has(news) || (news.type === 'new_moment' && news.createdAt > seen),
  );
  if (kept.length < known.length) store.set(momentsNotificationsAtom, kept);
}

export function markMomentsAsSeen(): void {
  const seen = getServerTime();
  store.set(momentsLastSeenAtom, seen);
  forgetOldNews(seen);
}
export const markInteractionAsSeen = (): void =>
  store.set(momentsInteractionLastSeenAtom, getServerTime());

/** The likes, comments and new moments of the roles about which the user is notified. */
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
