import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { ThemedActivityIndicator } from '@/ui/kit';
import { CommunityHeader } from '../chrome';
import { useCommunityPost } from '../data';
import { useCommunityTracking } from '../home';
import { PostDetail } from './PostDetail';

/** One post of the active role's community. */
export function CommunityPostDetailScreen() {
  const { t } = useTranslation();
  const { postId = '', sourceAuthorId } = useRouteParams<{
    postId: string;
    sourceAuthorId: string;
  }>();
  const data = useCommunityPost(postId);
  const { post, contacts, isLoading } = data;
  const role = contacts.find(({ id }) => id === post?.communityId);
  const tracking = useCommunityTracking('COMMUNITY_POST_DETAIL', role, post);
  if (post) {
    return (
      <PostDetail data={data} post={post} tracking={tracking} isFromAuthor={!!sourceAuthorId} />
    );
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <CommunityHeader title={t('社群动态详情')} />
      <View className="flex-1 items-center justify-center px-8">
        {isLoading ? (
          <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
        ) : (
          <Text className="text-center text-[15px] leading-[22px] text-text/70">
            {t('这则动态已被删除')}
          </Text>
        )}
      </View>
    </View>
  );
}
