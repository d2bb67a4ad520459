import { router, useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs } from '@/ui/kit';
import type { CommunityPost } from '../api';
import { PostsPlaceholder } from '../components';
import { useCommunity } from '../data';
import { PostList, useCommunityTracking } from '../home';
import { CommunityProfileHero } from './CommunityProfileHero';
import { ProfileTabs, type ProfileTab } from './ProfileTabs';
import type { ProfilePostsFilter } from './ProfilePostsFilterMenu';

/**
 * The name of the chat screen's route. The router derives this name from the path
 * `src/app/chat/index.tsx`.
 */
const CHAT_ROUTE = 'chat/index';

/**
 * Returns a function that goes back to the chat with a role, and closes all screens above the chat.
 * If the chat is not open, opens it in place of this screen.
 */
function useReturnToChat(): (id: string) => void {
  const navigation = useNavigation();
  return (id) => {
    const isChatOpen = navigation.getState()?.routes.some(({ name }) => name === CHAT_ROUTE);
    if (isChatOpen) router.dismissTo({ pathname: '/chat', params: { id } });
    else void openChat(id, { replacesScreen: true });
  };
}

/**
 * The user's profile in the communities, with a tab for the user's own posts and a tab for
 * favourites.
 */
export function CommunityProfileScreen() {
  const { t } = useTranslation();
  const community = useCommunity();
  const { activeRoleId, activeContact, profile, allPosts, isLoading } = community;
  const tracking = useCommunityTracking('COMMUNITY_TAB_ME', activeContact);
  const returnToChat = useReturnToChat();
  const [tab, setTab] = useState<ProfileTab>('post');
  const [postsFilter, setPostsFilter] = useState<ProfilePostsFilter>('current');

  const isPostsTab = tab === 'post';
  const areAllCommunitiesShown = postsFilter === 'all';
  const isOwnPost = ({ author, communityId }: CommunityPost) =>
    author.kind === 'user' &&
    author.id === profile.id &&
    (areAllCommunitiesShown || communityId === activeRoleId);
  const isFavorite = ({ favorited }: CommunityPost) => favorited;
  // The server has no list of a user's own posts or favourites. So this screen can only show those
  // posts of the active community that the feed has already loaded.
  const posts = allPosts.filter(isPostsTab ? isOwnPost : isFavorite);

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
        toggleLike={community.toggleLike}
        toggleFavorite={community.toggleFavorite}
        showsCommunity={isPostsTab && areAllCommunitiesShown}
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
            isError={community.isError}
            onRetry={() => void community.retryCommunity()}
            note={isPostsTab ? t('这里还没有动态') : t('还没有收藏的动态')}
          />
        }
      />
    </View>
  );
}
