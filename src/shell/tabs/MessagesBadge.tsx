import { tabBarBadgeAtom, useAtomValue } from '@/core/state';
import { Badge } from '@/ui/kit/shared/Badge';

/** The number of unread messages in all chats. */
export function MessagesBadge() {
  const unread = useAtomValue(tabBarBadgeAtom);
  if (!unread) return null;
  // For large numbers, the atom contains a string such as "99+". Pass Infinity instead, because
  // `Badge` displays it in the same way.
  const count = typeof unread === 'number' ? unread : Infinity;
  // Position the badge from the left, so that a wider badge does not cover the icon.
  return <Badge count={count} size={20} style={{ top: -4, left: 12 }} />;
}
