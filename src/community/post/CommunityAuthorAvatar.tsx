import { View } from 'react-native';
import { cn } from '@/core/app';
import { Avatar, type AvatarProps } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import type { CommunityAuthor } from '../api';

type AuthorKind = CommunityAuthor['kind'];

const RING_CLASSES: Record<AuthorKind, string> = {
  user: 'border-primary',
  role: 'border-info',
  npc: '',
};
const GREY_RING_COLORS = { light: 'rgba(0, 0, 0, 0.08)', dark: 'rgba(71, 71, 71, 1)' };
const AUTHOR_NAME_CLASSES: Record<AuthorKind, string> = {
  user: 'text-primary',
  role: 'text-info',
  npc: 'text-text/80',
};

/** The space between the image and its ring. */
const RING_GAP = 2;

const getRingWidth = (size: number): number => (size >= 64 ? 2 : size >= 40 ? 1.5 : 1);

export const communityAuthorNameClassName = (kind: AuthorKind): string => AUTHOR_NAME_CLASSES[kind];

interface CommunityAuthorAvatarProps {
  uri?: AvatarProps['uri'];
  kind: AuthorKind;
  size: number;
  /** The author's name. Its first letter is shown until the image has loaded. */
  name?: string;
  className?: string;
}

/**
 * The avatar of an author. The colour of its ring shows whether the author is the user, the role to
 * whom the community belongs, or another AI character.
 */
export function CommunityAuthorAvatar({
  uri,
  kind,
  size,
  name,
  className,
}: CommunityAuthorAvatarProps) {
  const { colorScheme } = useTheme();
  const borderWidth = getRingWidth(size);
  return (
    <View
      className={cn('items-center justify-center rounded-full', RING_CLASSES[kind], className)}
      style={[
        { width: size, height: size, borderWidth },
        kind === 'npc' && { borderColor: GREY_RING_COLORS[colorScheme] },
      ]}
    >
      <Avatar uri={uri} name={name} size={size - 2 * (borderWidth + RING_GAP)} />
    </View>
  );
}
