import { useAtomValue } from '@/core/state';
import {
  interactionUnreadCountAtom,
  newMomentsCountAtom,
} from '@/moments/notifications/unreadCounts';
import { Badge } from '@/ui/kit/shared/Badge';

/** How often roles liked and answered the user; a dot when they have only posted something. */
export function MomentsBadge() {
  const interactions = useAtomValue(interactionUnreadCountAtom);
  const newMoments = useAtomValue(newMomentsCountAtom);
  // From the left, so that a long number grows away from the icon.
  if (interactions > 0)
    return <Badge count={interactions} size={20} style={{ top: -4, left: 12 }} />;
  return newMoments > 0 ? <Badge style={{ top: 0, right: 0 }} /> : null;
}
