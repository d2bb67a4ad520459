import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { goBackOrToTabs } from '@/ui/kit';
import type { CommunityPost } from '../api';
import { PostsPlaceholder } from '../components';
import { useCommunity } from '../data';
import { PostList, useCommunityTracking } from '../home';
import { CommunityProfileHero } from './CommunityProfileHero';
import { ProfileTabs, type ProfileTab } from './ProfileTabs';
import type { ProfilePostsFilter } from './ProfilePostsFilterMenu';
import { useReturnToChat } from './useReturnToChat';

/**
 * The user's profile in the active community, with a tab for the user's own posts and a tab for
 * favourites.
 */
export function CommunityProfileScreen() {
  const { t } = useTranslation();
  const {
    activeRoleId,
    activeContact,
    profile,
    allPosts,
    isLoading,
    isError,
    retryCommunity,
    toggleLike,
    toggleFavorite,
  } = useCommunity();
  const tracking = useCommunityTracking('COMMUNITY_TAB_ME', activeContact);
  const returnToChat = useReturnToChat();
  const [tab, setTab] = useState<ProfileTab>('post');
  const [postsFilter, setPostsFilter] = useState<ProfilePostsFilter>('current');

  const isOwnPost = ({ author }: CommunityPost) =>
    author.kind === 'user' && author.id === profile.id;
  const isFavorite = ({ favorited }: CommunityPost) => favorited;
  const isPostsTab = tab === 'post';
  // The server has no list of a user's own posts or favourites. So this screen only filters the
  // posts that the feed of the active community has already loaded. The filter "all communities"
  // shows the same posts, but with the name of their community.
  const posts = allPosts.filter(isPostsTab ? isOwnPost : isFavorite);
  const showsCommunity = isPostsTab && postsFilter === 'all';

  function chooseTab(newTab: ProfileTab): void {
    if (newTab === tab) return;
    sensorTrack.click('community_profile_tab_switch', {
      ...tracking,
      content_info: { id: newTab, type: 'community_profile' },
    });
    setTab(newTab);
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <PostList
        posts={posts}
        toggleLike={toggleLike}
        toggleFavorite={toggleFavorite}
        showsCommunity={showsCommunity}
        ListHeaderComponent={
          <>
            <CommunityProfileHero
              name={profile.name || t('我')}
              avatar={profile.avatar}
              onBack={activeRoleId ? () => returnToChat(activeRoleId) : goBackOrToTabs}
              onSettings={() => router.push('/community/settings')}
            />
            <ProfileTabs
              tab={tab}
              postsFilter={postsFilter}
              onTabChange={chooseTab}
              onPostsFilterChange={setPostsFilter}
            />
          </>
        }
        ListEmptyComponent={
          <PostsPlaceholder
            isLoading={isLoading}
            isError={isError}
            onRetry={() => void retryCommunity()}
            note={isPostsTab ? t('这里还没有动态') : t('还没有收藏的动态')}
          />
        }
      />
    </View>
  );
}
