import { Pressable, StyleSheet, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import type { CommunityPost } from '../api';
import { AuthorLink } from './AuthorLink';
import { CommunityActionRow } from './CommunityActionRow';
import { CommunityAuthorAvatar, communityAuthorNameClassName } from './CommunityAuthorAvatar';
import { splitCommunityMention } from './splitCommunityMention';
import { usePressHighlight } from './usePressHighlight';

export interface CommunityPostCardProps {
  post: CommunityPost;
  /** The role's name. Its first mention in the post is highlighted. */
  mentionName?: string;
  communityName?: string;
  onPress: () => void;
  onAuthorPress?: () => void;
  onLike: () => void;
  onComment: () => void;
  onFavorite: () => void;
  /** Whether a press highlights the card for a moment before `onPress` is called. */
  pressHighlight?: boolean;
}

/** Shows a post, both in lists and on the post's own screen. */
export function CommunityPostCard({
  post,
  mentionName,
  communityName,
  onPress,
  onAuthorPress,
  onLike,
  onComment,
  onFavorite,
  pressHighlight = true,
}: CommunityPostCardProps) {
  const { id, author, content } = post;
  const { colorScheme } = useTheme();
  const { isHighlighted, handlePress } = usePressHighlight(onPress);
  return (
    <View
      className={cn('w-full border-b', isHighlighted && 'bg-surface-muted')}
      style={{ borderBottomColor: FIGMA_COLOR_TOKENS[colorScheme].greyUnderline }}
    >
      {/* This press target lies behind the content, because a button must not contain other buttons. */}
      <Pressable
        role="button"
        aria-label={`${author.name} ${content}`}
        style={StyleSheet.absoluteFill}
        onPress={pressHighlight ? handlePress : onPress}
      />
      <View pointerEvents="box-none" className="flex-row gap-3 px-4 pb-1 pt-[17px]">
        <AuthorLink name={author.name} className="self-start" onPress={onAuthorPress}>
          <CommunityAuthorAvatar
            uri={author.avatar}
            name={author.name}
            kind={author.kind}
            size={48}
          />
        </AuthorLink>
        <View pointerEvents="box-none" className="min-w-0 flex-1">
          <View pointerEvents="box-none" className="flex-row items-center justify-between gap-2">
            <AuthorLink isRedundant name={author.name} className="shrink" onPress={onAuthorPress}>
              <Text
                numberOfLines={1}
                allowFontScaling={false}
                className={cn(
                  'text-[16px] font-medium leading-[22px]',
                  communityAuthorNameClassName(author.kind),
                )}
              >
                {author.name}
              </Text>
            </AuthorLink>
            {communityName ? (
              <View className="pointer-events-none max-w-[45%] rounded-full border border-text/20 px-2 py-0.5">
                <Text
                  numberOfLines={1}
                  allowFontScaling={false}
                  className="text-[11px] leading-[14px] text-text/70"
                >
                  {communityName}
                </Text>
              </View>
            ) : null}
          </View>
          {/*
           * Let presses on the text pass through to the card. On Android, the text would otherwise
           * intercept them.
           */}
          <View pointerEvents="none" className="mt-1">
            <Text allowFontScaling={false} className="text-[15px] leading-[22px] text-text">
              {splitCommunityMention(content, mentionName).map(({ type, value }, index) => (
                <Text key={index} className={type === 'mention' ? 'text-info' : undefined}>
                  {value}
                </Text>
              ))}
            </Text>
          </View>
          <CommunityActionRow
            // The key remounts the buttons for another post, so that a running like animation does
            // not continue there.
            key={id}
            likeCount={post.likeCount}
            commentCount={post.displayCommentCount}
            liked={post.liked}
            favorited={post.favorited}
            onLike={onLike}
            onComment={onComment}
            onFavorite={onFavorite}
          />
        </View>
      </View>
    </View>
  );
}
