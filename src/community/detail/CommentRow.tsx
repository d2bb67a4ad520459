/*
 * Renders one comment as a row with the author's avatar and name, a button for more actions, and
 * the text. The row keeps no state of its own: presses go straight to the callbacks from the
 * parent.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { FIGMA_COLOR_TOKENS, rgbToHex, useTheme } from '@/ui/theme';
import type { CommunityComment } from '../api';
import { CommunityMoreIcon } from '../components';
import { AuthorLink, CommunityAuthorAvatar, communityAuthorNameClassName } from '../post';

interface CommentRowProps {
  comment: CommunityComment;
  /**
   * May be undefined, and is then passed on to both author links as it is.
   */
  onAuthorPress?: () => void;
  /**
   * Receives no comment id, so the parent must bind the id when it creates the callback.
   */
  onMore: () => void;
}

/**
 * Avatar and name are two links with the same handler, and the second is marked `isRedundant`. The
 * name is limited to one line and may shrink, so a long name does not push the button out of the
 * row.
 */
export function CommentRow({ comment, onAuthorPress, onMore }: CommentRowProps) {
  const { t } = useTranslation();
  // The colour scheme selects the border token, and `colors` supplies the icon colour, which is
  // converted to hex for the `color` prop.
  const { colors, colorScheme } = useTheme();
  const { author, content } = comment;
  return (
    <View
      className="flex-row gap-2.5 border-b py-[13px]"
      style={{ borderBottomColor: FIGMA_COLOR_TOKENS[colorScheme].greyUnderline }}
    >
      <AuthorLink name={author.name} className="self-start" onPress={onAuthorPress}>
        <CommunityAuthorAvatar
          uri={author.avatar}
          name={author.name}
          kind={author.kind}
          size={32}
        />
      </AuthorLink>
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center justify-between gap-3">
          <AuthorLink isRedundant name={author.name} className="shrink" onPress={onAuthorPress}>
            <Text
              numberOfLines={1}
              className={cn(
                'text-[14px] font-medium leading-5',
                communityAuthorNameClassName(author.kind),
              )}
            >
              {author.name}
            </Text>
          </AuthorLink>
          <Pressable
            role="button"
            accessibilityLabel={t('更多')}
            hitSlop={8}
            className="touch-target"
            onPress={onMore}
          >
            <CommunityMoreIcon size={20} color={rgbToHex(colors.textMuted)} />
          </Pressable>
        </View>
        <Text className="mt-0.5 pr-7 text-[14px] leading-5 text-text">{content}</Text>
      </View>
    </View>
  );
}
