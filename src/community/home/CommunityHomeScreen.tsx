import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { isIos } from '@/core/app';
import { MissingRole } from '@/ui/kit';
import {
  CommunityEmptyState,
  CommunityGenerationState,
  CommunityHeader,
  CommunitySkeleton,
  useCommunityHeaderHeight,
} from '../components';
import { useCommunity } from '../data';
import { useCommunityAiGuard } from '../jobs';
import { CommunityAiUsageNoticeModal, CommunityWelcomeModal } from '../notices';
import { PostList } from './PostList';
import { useCommunityTracking } from './useCommunityTracking';
import { useFeedEntry } from './useFeedEntry';
import { useFeedRefresh } from './useFeedRefresh';

/** The feed of a role's community. */
export function CommunityHomeScreen() {
  const { t } = useTranslation();
  const community = useCommunity();
  const { activeRoleId, activeContact, space, isLoading, isError, error, isRefreshing } = community;
  const tracking = useCommunityTracking('COMMUNITY', activeContact);
  const refresh = useFeedRefresh(community, tracking);
  const { isEntering } = useFeedEntry(community, refresh);
  const guard = useCommunityAiGuard();
  const headerHeight = useCommunityHeaderHeight();
  // Show the welcome only while this screen has the focus. The welcome opens without a press, and
  // must not cover another screen or modal.
  const canShowWelcome = useIsFocused() && !guard.showAiNotice;

  const posts = isEntering ? [] : community.allPosts;
  const hasPosts = posts.length > 0;
  const isWelcomeVisible = space?.welcomeVisible === true;
  const hasFailedWithPosts = isError && hasPosts;
  useEffect(() => {
    if (hasFailedWithPosts) showErrorToast(error, t('加载失败，请手动刷新重试'));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Show each loading error once.
  }, [hasFailedWithPosts, activeRoleId]);

  function pressRefresh(): void {
    sensorTrack.click('post_refresh_click', tracking);
    guard.runWithAiNotice(() => void refresh());
  }

  const isHeaderFloating = isIos && hasPosts && !isLoading && !isError;
  function renderContent() {
    const isLoadingFirstPosts = !hasPosts && (isLoading || isWelcomeVisible);
    if (isEntering || isLoadingFirstPosts) return <CommunitySkeleton />;
    if (isError) {
      return <CommunityEmptyState error onRetry={() => void community.retryCommunity()} />;
    }
    if (!space || (!hasPosts && isRefreshing)) return <CommunitySkeleton />;
    if (!hasPosts) return <CommunityEmptyState onRefresh={pressRefresh} />;
    return (
      <PostList
        posts={posts}
        paging={community}
        toggleLike={community.toggleLike}
        toggleFavorite={community.toggleFavorite}
        top={isHeaderFloating ? headerHeight : 0}
      />
    );
  }

  if (!isEntering && !activeContact) {
    return (
      <View className="flex-1 bg-surface dark:bg-black">
        <MissingRole />
      </View>
    );
  }
  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <CommunityHeader
        title={t('社群')}
        progressiveBlur={isHeaderFloating}
        refreshing={isRefreshing}
        onRefresh={pressRefresh}
        onSettings={() => router.push('/community/settings')}
      />
      {renderContent()}
      {isRefreshing && hasPosts && !isError ? <CommunityGenerationState /> : null}
      <CommunityWelcomeModal
        visible={canShowWelcome && !isEntering && isWelcomeVisible}
        onClose={() => activeRoleId && community.dismissWelcome(activeRoleId)}
      />
      <CommunityAiUsageNoticeModal
        visible={guard.showAiNotice}
        onClose={guard.closeAiNotice}
        onConfirm={guard.confirmAiNotice}
      />
    </View>
  );
}
