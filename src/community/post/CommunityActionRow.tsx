import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { CommunityCollectIcon, CommunityCommentIcon } from '../components';
import { LikeOrCommentCount, ACTION_BUTTON_CLASS } from './LikeOrCommentCount';
import { LikeButton } from './LikeButton';

const FAVORITE_COLOR = '#FFDF4F';

export interface CommunityActionRowProps {
  likeCount: number;
  commentCount: number;
  liked: boolean;
  favorited: boolean;
  onLike: () => void;
  onComment: () => void;
  onFavorite: () => void;
}

/**
 * Uses plain `Pressable`s, so that users can add a favourite and immediately remove it again. The
 * kit's `Button` ignores a second press within half a second.
 */
export function CommunityActionRow({
  likeCount,
  commentCount,
  liked,
  favorited,
  onLike,
  onComment,
  onFavorite,
}: CommunityActionRowProps) {
  const { t } = useTranslation();
  const mutedColor = FIGMA_COLOR_TOKENS[useTheme().colorScheme].primeContrastDark80;
  return (
    <View pointerEvents="box-none" className="-ml-[3px] flex-row gap-5">
      <LikeButton likeCount={likeCount} liked={liked} onLike={onLike} />
      <Pressable
        role="button"
        accessibilityLabel={`${t('留言')} ${commentCount}`}
        className={ACTION_BUTTON_CLASS}
        onPress={onComment}
      >
        <CommunityCommentIcon color={mutedColor} />
        <LikeOrCommentCount count={commentCount} />
      </Pressable>
      <Pressable
        role="button"
        accessibilityLabel={t('收藏')}
        aria-pressed={favorited}
        accessibilityState={{ selected: favorited }}
        className={ACTION_BUTTON_CLASS}
        onPress={onFavorite}
      >
        <CommunityCollectIcon active={favorited} color={favorited ? FAVORITE_COLOR : mutedColor} />
      </Pressable>
    </View>
  );
}
