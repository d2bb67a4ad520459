import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { FlatList, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { ThemedActivityIndicator } from '@/ui/kit';
import { CommunityGenerationState, CommunityHeader } from '../chrome';
import { useCommunityAuthor } from '../data';
import { tellFavorited, useCommunityTracking, useOpenPost } from '../home';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal } from '../notices';
import { CommunityPostCard } from '../post';
import { CommunityProfileHero } from './CommunityProfileHero';
import { useAuthorRefresh } from './useAuthorRefresh';

const GROUND = 'flex-1 bg-surface dark:bg-black';
const NOTE = 'text-center text-[15px] leading-[22px] text-text/70';

/** A role, and what it has posted itself. */
export function CommunityAuthorScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { authorId = '' } = useRouteParams<{ authorId: string }>();
  const data = useCommunityAuthor(authorId);
  const { contact, author, posts, isRefreshing } = data;
  const tracking = useCommunityTracking('COMMUNITY_ROLE_PROFILE', contact);
  const refresh = useAuthorRefresh(data, tracking);
  const guard = useCommunityAiGuard();
  const openPost = useOpenPost();

  if (data.isLoading || !author) {
    return (
      <View className={GROUND}>
        <CommunityHeader title="" />
        <View className="flex-1 items-center justify-center px-8">
          {data.isLoading ? (
            <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
          ) : (
            <Text className={NOTE}>{t('这个主页暂时不可用')}</Text>
          )}
        </View>
      </View>
    );
  }

  return (
    <View className={GROUND}>
      <FlatList
        className="flex-1"
        data={posts}
        keyExtractor={({ id }) => id}
        contentContainerStyle={{ paddingBottom: bottom + 32 }}
        onEndReachedThreshold={0.4}
        onEndReached={() => {
          if (data.hasMorePosts && !data.isLoadingMore) void data.loadMorePosts();
        }}
        ListHeaderComponent={
          <View className="border-b border-text/10">
            <CommunityProfileHero
              kind="role"
              name={author.name}
              avatar={author.avatar}
              refreshing={isRefreshing}
              onSettings={() => router.push('/community/settings')}
              onRefresh={() => {
                sensorTrack.click('post_refresh_click', tracking);
                guard.runWithAiNotice(() => void refresh());
              }}
            />
          </View>
        }
        ListEmptyComponent={
          <View className="min-h-72 items-center justify-center px-8">
            <Text className={NOTE}>{t('这里还没有动态')}</Text>
          </View>
        }
        renderItem={({ item: post }) => (
          <CommunityPostCard
            post={post}
            mentionName={contact?.name}
            onPress={() => openPost(post.id, authorId)}
            onComment={() => openPost(post.id, authorId)}
            onLike={() => void data.toggleLike(post)}
            onFavorite={() => {
              tellFavorited(post.favorited);
              void data.toggleFavorite(post);
            }}
          />
        )}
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
