/*
 * Renders the comment section of a post: a heading with the count, the loaded rows, and below them
 * placeholders and buttons as the state flags demand. It keeps no state and loads nothing itself;
 * the parent supplies the flags and handles the presses.
 */
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button, ThemedActivityIndicator } from '@/ui/kit';
import type { CommunityAuthor, CommunityPost } from '../api';
import { CommunitySkeleton } from '../components';
import { CommentRow } from './CommentRow';

/**
 * The flags are independent, so several parts can show at once. For example, loading with
 * `hasMoreComments` set shows three skeleton rows and a disabled button with a spinner.
 */
export interface CommentsState {
  isLoadingComments: boolean;
  /**
   * Shows the same skeleton rows as loading does, but leaves the button that loads more comments
   * enabled.
   */
  isGeneratingComments: boolean;
  hasMoreComments: boolean;
  /**
   * Controls the generate button and the price below it together.
   */
  canGenerateComments: boolean;
  /** The price of generating more comments, in Pirra (the in-app currency). */
  commentsPrice: number;
}

interface CommentsProps {
  /**
   * The heading shows `commentCount`, while the rows come from `comments`. With a count of 12 and
   * 5 loaded comments, the heading says 12 above five rows. Comment ids must be unique, because
   * they are the React keys.
   */
  post: CommunityPost;
  state: CommentsState;
  /**
   * Called during rendering for each comment's author. If it returns undefined, the row gets no
   * press handler.
   */
  createAuthorPressHandler: (author: CommunityAuthor) => (() => void) | undefined;
  onMore: (commentId: string) => void;
  onLoadMore: () => void;
  onGenerate: () => void;
}

/**
 * Shared by the load and generate buttons, so a change here affects both.
 */
const PILL_CLASS = 'mt-5 min-h-11 self-center rounded-full border border-text/20 px-9';
const LABEL_CLASS = 'text-[15px] font-medium leading-5 text-text';

export function Comments({
  post,
  state,
  createAuthorPressHandler,
  onMore,
  onLoadMore,
  onGenerate,
}: CommentsProps) {
  const { t } = useTranslation();
  const { isLoadingComments, isGeneratingComments, hasMoreComments } = state;
  return (
    <View className="px-4 pt-4">
      <Text role="heading" className="mb-1 text-[15px] font-semibold leading-5 text-text">
        {t('留言')}
        <Text className="text-[13px] font-normal text-text/70">
          {t(' · 实际已生成 {{count}} 则', { count: post.commentCount })}
        </Text>
      </Text>
      {post.comments.map((comment) => (
        <CommentRow
          key={comment.id}
          comment={comment}
          onAuthorPress={createAuthorPressHandler(comment.author)}
          onMore={() => onMore(comment.id)}
        />
      ))}
      {isLoadingComments || isGeneratingComments ? (
        <View className="-mx-4">
          <CommunitySkeleton size="small" count={3} />
        </View>
      ) : null}
      {hasMoreComments ? (
        <Button
          accessibilityLabel={t('加载更多留言')}
          disabled={isLoadingComments}
          className={PILL_CLASS}
          onPress={onLoadMore}
        >
          {isLoadingComments ? (
            <ThemedActivityIndicator size="small" />
          ) : (
            <Text className={LABEL_CLASS}>{t('加载更多留言')}</Text>
          )}
        </Button>
      ) : null}
      {state.canGenerateComments ? (
        <>
          <Button
            text={t('生成更多留言')}
            className={PILL_CLASS}
            textClassName={LABEL_CLASS}
            onPress={onGenerate}
          />
          <Text className="mt-2 text-center text-[12px] leading-4 text-text/70">
            {`${state.commentsPrice} Pirra`}
          </Text>
        </>
      ) : null}
    </View>
  );
}
