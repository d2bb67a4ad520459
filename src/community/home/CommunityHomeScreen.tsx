import { router, useIsFocused } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { isIos } from '@/core/app';
import { RoleNotFound } from '@/ui/kit';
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
import { getFeedView, useLoadingErrorToast } from './feedView';
import { PostList } from './PostList';
import { useCommunityTracking } from './useCommunityTracking';
import { useApplyFeedRouteParams } from './useApplyFeedRouteParams';
import { useFeedRefresh } from './useFeedRefresh';

export function CommunityHomeScreen() {
  const { t } = useTranslation();
  const community = useCommunity();
  const { activeRoleId, activeContact, isRefreshing } = community;
  const tracking = useCommunityTracking('COMMUNITY', activeContact);
  const { refreshManually, refreshAfterChat } = useFeedRefresh(community, tracking);
  const { isEntering } = useApplyFeedRouteParams(community, refreshAfterChat);
  const guard = useCommunityAiGuard();
  const headerHeight = useCommunityHeaderHeight();
  const view = getFeedView(community, isEntering);
  useLoadingErrorToast(view, community);
  // The welcome modal opens automatically, so do not let it cover another screen or modal.
  const canShowWelcome = useIsFocused() && !guard.showAiNotice && !isEntering;

  function pressRefresh(): void {
    sensorTrack.click('post_refresh_click', tracking);
    guard.runWithAiNotice(() => void refreshManually());
  }

  if (view === 'missingRole') {
    return (
      <View className="flex-1 bg-surface dark:bg-black">
        <RoleNotFound />
      </View>
    );
  }

  const isHeaderFloating = isIos && view === 'posts';
  const renderContent = () => {
    switch (view) {
      case 'loading':
        return <CommunitySkeleton />;
      case 'error':
        return <CommunityEmptyState error onRetry={() => void community.retryCommunity()} />;
      case 'empty':
        return <CommunityEmptyState onRefresh={pressRefresh} />;
      case 'posts':
        return (
          <PostList
            posts={community.allPosts}
            paging={community}
            toggleLike={community.toggleLike}
            toggleFavorite={community.toggleFavorite}
            headerHeight={isHeaderFloating ? headerHeight : 0}
          />
        );
    }
  };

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
      {isRefreshing && view === 'posts' ? <CommunityGenerationState /> : null}
      <CommunityWelcomeModal
        visible={canShowWelcome && community.space?.welcomeVisible === true}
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
