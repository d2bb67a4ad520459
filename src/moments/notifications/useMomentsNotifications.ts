import { useAtomValue } from '@/core/state';
import { markInteractionAsSeen, markMomentsAsSeen } from './markAsSeen';
import {
  newMomentsCountAtom,
  receivedLikesAndCommentsAtom,
  unreadLikeAndCommentCountAtom,
} from './unreadCounts';

/**
 * Returns the likes and comments that the user has received, how many of them are unread, and the
 * number of new moments (posts).
 */
export function useMomentsNotifications() {
  const interactionUnreadCount = useAtomValue(unreadLikeAndCommentCountAtom);
  const newMomentsCount = useAtomValue(newMomentsCountAtom);
  return {
    notifications: useAtomValue(receivedLikesAndCommentsAtom),
    interactionUnreadCount,
    newMomentsCount,
    totalUnreadCount: interactionUnreadCount + newMomentsCount,
    markMomentsAsSeen,
    markInteractionAsSeen,
  };
}
