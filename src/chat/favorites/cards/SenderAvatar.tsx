import { useProfile } from '@/core/profile';
import type { FavoriteItem } from '@/model';
import { getSenderName } from '@/store/favorites';
import { Avatar } from '@/ui/kit';

export function SenderAvatar({ item, size }: { item: FavoriteItem; size: number }) {
  const { profile } = useProfile();
  const userAvatar = item.role === 'user' ? profile.avatar : undefined;
  return <Avatar uri={item.contactAvatar || userAvatar} size={size} name={getSenderName(item)} />;
}
