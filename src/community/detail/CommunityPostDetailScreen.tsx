/*
 * Shows the post named in the route, or a placeholder while there is none. The result of
 * `useCommunityPost` feeds the tracking, the actions and the comment state of `PostDetail`.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { CommunityHeader, PostsPlaceholder } from '../components';
import { useCommunityPost } from '../data';
import { useCommunityTracking } from '../home';
import { PostDetail } from './PostDetail';
import { usePostActions } from './usePostActions';

export function CommunityPostDetailScreen() {
  const { t } = useTranslation();
  // A missing `postId` becomes an empty string, because the hooks below run in any case.
  const { postId = '', sourceAuthorId } = useRouteParams<{
    postId: string;
    sourceAuthorId: string;
  }>();
  const data = useCommunityPost(postId);
  const { post, contacts, isLoading } = data;
  // Stays undefined until the post is loaded, or if no contact has the post's community id.
  const role = contacts.find(({ id }) => id === post?.communityId);
  const tracking = useCommunityTracking('COMMUNITY_POST_DETAIL', role, post);
  const actions = usePostActions(data, tracking);
  // Checked before loading and error states, so a post that is present stays visible during a
  // reload. The hooks must stay above this return to keep their order.
  if (post) {
    return (
      <PostDetail
        post={post}
        comments={data}
        mentionName={data.activeContact?.name}
        sourceAuthorId={sourceAuthorId}
        actions={actions}
      />
    );
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <CommunityHeader title={t('社群动态详情')} />
      <PostsPlaceholder
        isLoading={isLoading}
        isError={data.isError}
        onRetry={data.retry}
        note={t('这则动态已被删除')}
      />
    </View>
  );
}
