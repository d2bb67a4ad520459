import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import type { CommunityAuthor, CommunityPost } from '../api';
import { CommunityHeader, useCommunityHeaderHeight } from '../components';
import type { useCommunityPost } from '../data';
import { useOpenAuthor, type CommunityTracking } from '../home';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal, CommunityDeleteSheet } from '../notices';
import { CommunityPostCard } from '../post';
import { Comments } from './Comments';
import { usePostActions } from './usePostActions';

interface PostDetailProps {
  data: ReturnType<typeof useCommunityPost>;
  post: CommunityPost;
  tracking: CommunityTracking;
  /** Whether the user comes from an author's page. Authors are then not pressable. */
  isFromAuthor: boolean;
}

/** What the delete sheet will delete. */
type DeleteTarget = { type: 'post' } | { type: 'comment'; id: string };

const ignorePress = () => undefined;

/** The content of the post's screen after the post has been loaded. */
export function PostDetail({ data, post, tracking, isFromAuthor }: PostDetailProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const headerHeight = useCommunityHeaderHeight();
  const openAuthor = useOpenAuthor();
  const createAuthorPressHandler = (author: CommunityAuthor) =>
    isFromAuthor ? undefined : openAuthor(author);
  const guard = useCommunityAiGuard();
  const changes = usePostActions(data, post, tracking);
  const [target, setTarget] = useState<DeleteTarget | null>(null);

  const postAction = post.author.kind === 'user' ? 'delete' : 'hide';
  function confirmDeletion(): void {
    if (!target) return;
    if (target.type === 'comment') void changes.deleteComment(target.id);
    else void changes.deletePost();
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <CommunityHeader
        title={t('社群动态详情')}
        progressiveBlur={isIos}
        onMore={() => setTarget({ type: 'post' })}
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
          mentionName={data.activeContact?.name}
          pressHighlight={false}
          onPress={ignorePress}
          onAuthorPress={createAuthorPressHandler(post.author)}
          onComment={ignorePress}
          onLike={() => void data.toggleLike()}
          onFavorite={() => void data.toggleFavorite()}
        />
        <Comments
          post={post}
          isLoading={data.isLoadingComments}
          isGenerating={data.isGeneratingComments}
          hasMore={data.hasMoreComments}
          canGenerate={data.canGenerateComments}
          price={data.commentsPrice}
          createAuthorPressHandler={createAuthorPressHandler}
          onMore={(id) => setTarget({ type: 'comment', id })}
          onLoadMore={() => void changes.loadMoreComments()}
          onGenerate={() => guard.runWithAiNotice(() => void changes.generateComments())}
        />
      </ScrollView>
      <CommunityDeleteSheet
        visible={target !== null}
        action={target?.type === 'comment' ? 'comment' : postAction}
        onClose={() => setTarget(null)}
        onDelete={confirmDeletion}
      />
      <CommunityAiUsageNoticeModal
        visible={guard.showAiNotice}
        onClose={guard.closeAiNotice}
        onConfirm={guard.confirmAiNotice}
      />
    </View>
  );
}
