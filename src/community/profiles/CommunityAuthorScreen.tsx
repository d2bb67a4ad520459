import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { CommunityGenerationState, CommunityHeader, PostsPlaceholder } from '../components';
import { useCommunityAuthor } from '../data';
import { PostList, useCommunityTracking, useRefreshPosts } from '../home';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal } from '../notices';
import { CommunityProfileHero } from './CommunityProfileHero';

const SCREEN_CLASS = 'flex-1 bg-surface dark:bg-black';

/** The page of a role in its community, with the posts that the role has written. */
export function CommunityAuthorScreen() {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const { authorId = '' } = useRouteParams<{ authorId: string }>();
  const data = useCommunityAuthor(authorId);
  const { contact, author, posts, refreshCommunity, isRefreshing, isCommunityGenerating } = data;
  const loadingState = { isLoading: data.isLoading, isError: data.isError, onRetry: data.retry };
  const tracking = useCommunityTracking('COMMUNITY_ROLE_PROFILE', contact);
  const { refreshPosts } = useRefreshPosts({ roleId: authorId, posts, refreshCommunity, tracking });
  const guard = useCommunityAiGuard();

  if (!author) {
    return (
      <View className={SCREEN_CLASS}>
        <CommunityHeader title="" />
        <PostsPlaceholder {...loadingState} note={t('这个主页暂时不可用')} />
      </View>
    );
  }

  return (
    <View className={SCREEN_CLASS}>
      <PostList
        posts={posts}
        paging={data}
        toggleLike={data.toggleLike}
        toggleFavorite={data.toggleFavorite}
        sourceAuthorId={authorId}
        ListHeaderComponent={
          <View
            className="border-b"
            style={{ borderBottomColor: FIGMA_COLOR_TOKENS[colorScheme].greyUnderline }}
          >
            <CommunityProfileHero
              kind="role"
              name={author.name}
              avatar={author.avatar}
              refreshing={isCommunityGenerating}
              onSettings={() => router.push('/community/settings')}
              onRefresh={() => {
                sensorTrack.click('post_refresh_click', tracking);
                guard.runWithAiNotice(() => void refreshPosts('manual'));
              }}
            />
          </View>
        }
        ListEmptyComponent={<PostsPlaceholder {...loadingState} note={t('这里还没有动态')} />}
      />
      {isRefreshing ? <CommunityGenerationState /> : null}
      <CommunityAiUsageNoticeModal
        visible={guard.showAiNotice}
        onClose={guard.closeAiNotice}
        onConfirm={guard.confirmAiNotice}
      />
    </View>
  );
}
