import { router, useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs } from '@/ui/kit';
import { PostsStandIn } from '../chrome';
import { useCommunity } from '../data';
import { PostList, useCommunityTracking } from '../home';
import { CommunityProfileHero } from './CommunityProfileHero';
import { ProfileTabs, type ProfileTab } from './ProfileTabs';
import type { ProfileScope } from './ScopeMenu';

/**
 * Returns a function that goes back to the role's chat, and closes all screens above the chat. If
 * the chat is not open, it replaces this screen.
 */
function useReturnToChat(): (id: string) => void {
  const navigation = useNavigation();
  return (id) => {
    const isBelow = navigation.getState()?.routes.some(({ name }) => name === 'chat/index');
    if (isBelow) router.dismissTo({ pathname: '/chat', params: { id } });
    else void openChat(id, { replaces: true });
  };
}

/** The user's own posts in the community of the active role, and the user's favorites. */
export function CommunityProfileScreen() {
  const { t } = useTranslation();
  const community = useCommunity();
  const { activeRoleId, activeContact, profile, space, allPosts, isLoading } = community;
  const tracking = useCommunityTracking('COMMUNITY_TAB_ME', activeContact);
  const returnToChat = useReturnToChat();
  const [tab, setTab] = useState<ProfileTab>('post');
  const [scope, setScope] = useState<ProfileScope>('current');

  const isOnPosts = tab === 'post';
  const isOnAll = isOnPosts && scope === 'all';
  const posts = (isOnAll ? allPosts : (space?.posts ?? [])).filter(({ author, favorited }) =>
    isOnPosts ? author.kind === 'user' && author.id === profile.id : favorited,
  );

  function chooseTab(next: ProfileTab): void {
    if (next === tab) return;
    sensorTrack.click('community_profile_tab_switch', {
      ...tracking,
      content_info: { id: next, type: 'community_profile' },
    });
    setTab(next);
  }

  return (
    <View className="flex-1 bg-surface dark:bg-black">
      <PostList
        posts={posts}
        toggleLike={community.toggleLike}
        toggleFavorite={community.toggleFavorite}
        showsCommunity={isOnAll}
        ListHeaderComponent={
          <>
            <CommunityProfileHero
              name={profile.name || t('我')}
              avatar={profile.avatar}
              onBack={activeRoleId ? () => returnToChat(activeRoleId) : goBackOrToTabs}
              onSettings={() => router.push('/community/settings')}
            />
            <ProfileTabs tab={tab} scope={scope} onTab={chooseTab} onScope={setScope} />
          </>
        }
        ListEmptyComponent={
          <PostsStandIn
            isLoading={isLoading}
            isError={community.isError}
            onRetry={() => void community.retryCommunity()}
            note={isOnPosts ? t('这里还没有动态') : t('还没有收藏的动态')}
          />
        }
      />
    </View>
  );
}
