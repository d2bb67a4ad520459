import { useAtomValue } from '@/core/state';
import {
  newMomentsCountAtom,
  unreadLikeAndCommentCountAtom,
} from '@/moments/notifications/unreadCounts';
import { Badge } from '@/ui/kit/shared/Badge';

/** The number of new likes and comments for the user, or a dot if there are only new moments. */
export function MomentsBadge() {
  const interactions = useAtomValue(unreadLikeAndCommentCountAtom);
  const newMoments = useAtomValue(newMomentsCountAtom);
  // Position the badge from the left, so that a wider badge does not cover the icon.
  if (interactions > 0)
    return <Badge count={interactions} size={20} style={{ top: -4, left: 12 }} />;
  return newMoments > 0 ? <Badge style={{ top: 0, right: 0 }} /> : null;
}
