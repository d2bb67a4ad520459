import { tabBarBadgeAtom, useAtomValue } from '@/core/state';
import { Badge } from '@/ui/kit/shared/Badge';

export function MessagesBadge() {
  const unread = useAtomValue(tabBarBadgeAtom);
  if (!unread) return null;
  // For large numbers, the atom contains a text such as "99+". `Badge` needs a number, and shows
  // the same text for Infinity.
  const count = typeof unread === 'number' ? unread : Infinity;
  // Position the badge from the left, so that a wider badge does not cover the icon.
  return <Badge count={count} size={20} style={{ top: -4, left: 12 }} />;
}
