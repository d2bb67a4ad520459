import { tabBarBadgeAtom, useAtomValue } from '@/core/state';
import { Badge } from '@/ui/kit/shared/Badge';

/** How many messages are unread in all chats. */
export function MessagesBadge() {
  const unread = useAtomValue(tabBarBadgeAtom);
  if (!unread) return null;
  // From the left, so that a long number grows away from the icon. A text says "99+".
  const count = typeof unread === 'number' ? unread : Infinity;
  return <Badge count={count} size={20} style={{ top: -4, left: 12 }} />;
}
