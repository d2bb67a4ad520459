/*
 * Lays out an open post with its comments, and connects both to the actions passed in. Deleting
 * goes through one sheet that serves the post and its comments, with the target kept in state.
 * Generating comments goes through the AI guard, whose notice is rendered at the end of the
 * screen.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import type { CommunityPost } from '../api';
import { CommunityHeader, useCommunityHeaderHeight } from '../components';
import { useAuthorPressHandlers } from '../home';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal, CommunityDeleteSheet } from '../notices';
import { CommunityPostCard } from '../post';
import { Comments, type CommentsState } from './Comments';
import type { PostActions } from './usePostActions';

interface PostDetailProps {
  post: CommunityPost;
  /** The state of the post's comments. The comments themselves are part of `post`. */
  comments: CommentsState;
  /** The name of the role, which is highlighted in the post. */
  mentionName?: string;
  /** The id of the author from whose page the user comes, if any. */
  sourceAuthorId?: string;
  /**
   * The handlers below discard the returned promises with `void`, which relies on the rule that
   * these actions never reject.
   */
  actions: PostActions;
}

/**
 * A comment needs its id here, because the sheet reports only that the user has confirmed.
 */
type DeleteTarget = { kind: 'post' } | { kind: 'comment'; id: string };

/** The post is already open, so presses on its card do nothing. */
const ignorePress = () => undefined;

export function PostDetail({
  post,
  comments,
  mentionName,
  sourceAuthorId,
  actions,
}: PostDetailProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  // Used as top padding on iOS, where the content would otherwise start beneath the blurred
  // header. Other platforms get 0. The bottom padding adds 36 to the safe area, so an inset of 34
  // gives 70.
  const headerHeight = useCommunityHeaderHeight();
  // The post's card and the comments share this factory, so `sourceAuthorId` applies to author
  // presses in both.
  const createAuthorPressHandler = useAuthorPressHandlers(sourceAuthorId);
  const guard = useCommunityAiGuard();
  // Kept apart from the open flag, so closing the sheet leaves the target alone. The sheet's
  // wording does not switch while it closes, and `deletePostOrComment` still finds the target if
  // `onClose` runs first.
  const [deleteTarget, setDeleteTarget] = useState<DeleteTarget>({ kind: 'post' });
  const [isDeleteSheetOpen, setIsDeleteSheetOpen] = useState(false);

  // React batches both updates, so the sheet opens with the wording for the new target. The header
  // passes the post, and a comment row passes its id.
  function openDeleteSheet(target: DeleteTarget): void {
    setDeleteTarget(target);
    setIsDeleteSheetOpen(true);
  }

  // Closes nothing itself: `actions.deletePost` leaves the screen after a success, while deleting
  // a comment keeps the user here.
  function deletePostOrComment(): void {
    if (deleteTarget.kind === 'post') void actions.deletePost();
    else void actions.deleteComment(deleteTarget.id);
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <CommunityHeader
        title={t('社群动态详情')}
        progressiveBlur={isIos}
        onMore={() => openDeleteSheet({ kind: 'post' })}
      />
      <ScrollView
        className="flex-1"
        contentContainerStyle={{
          paddingTop: isIos ? headerHeight : 0,
          paddingBottom: bottom + 36,
        }}
      >
        <CommunityPostCard
          post={post}
          mentionName={mentionName}
          pressHighlight={false}
          onPress={ignorePress}
          onAuthorPress={createAuthorPressHandler(post.author)}
          onComment={ignorePress}
          onLike={() => void actions.toggleLike()}
          onFavorite={() => void actions.toggleFavorite()}
        />
        <Comments
          post={post}
          state={comments}
          createAuthorPressHandler={createAuthorPressHandler}
          onMore={(id) => openDeleteSheet({ kind: 'comment', id })}
          onLoadMore={() => void actions.loadMoreComments()}
          onGenerate={() => guard.runWithAiNotice(() => void actions.generateComments())}
        />
      </ScrollView>
      <CommunityDeleteSheet
        visible={isDeleteSheetOpen}
        action={deleteTarget.kind === 'post' ? 'delete' : 'comment'}
        onClose={() => setIsDeleteSheetOpen(false)}
        onDelete={deletePostOrComment}
      />
      <CommunityAiUsageNoticeModal
        visible={guard.showAiNotice}
        onClose={guard.closeAiNotice}
        onConfirm={guard.confirmAiNotice}
      />
    </View>
  );
}
