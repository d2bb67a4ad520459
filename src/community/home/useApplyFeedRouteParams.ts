import { useFocusEffect, useNavigation } from 'expo-router';
import type { NavigationProp } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import { canGeneratePostsAutomatically, type UseCommunityResult } from '../data';
import type { useFeedRefresh } from './useFeedRefresh';

interface FeedRouteParams {
  /** The role whose community is shown. */
  contactId: string;
  /** "chat" if the user comes from the chat with this role. The feed then requests new posts. */
  entry: string;
}

/**
 * Requests new posts when the user comes from the chat with the role `chatRoleId`, if the settings
 * allow automatic posts. Does nothing if the user comes from the same chat as last time, or while
 * `chatRoleId` is undefined.
 */
function useRefreshFeedAfterChat(
  chatRoleId: string | undefined,
  { communityInfo }: UseCommunityResult,
  refreshAfterChat: () => Promise<void>,
): void {
  const navigation = useNavigation<NavigationProp<{ feed: { entry?: string } }>>();
  const lastHandledRoleId = useRef<string>(undefined);
  const handleVisit = useEffectEvent((roleId: string) => {
    if (!communityInfo || lastHandledRoleId.current === roleId) return;
    lastHandledRoleId.current = roleId;
    // Remove the parameter, so that reloading the page does not count as another visit.
    // `router.setParams` could change the wrong screen, because it always changes the visible
    // screen.
    navigation.setParams({ entry: undefined });
    if (canGeneratePostsAutomatically(communityInfo)) void refreshAfterChat();
  });
  useEffect(() => {
    if (chatRoleId) handleVisit(chatRoleId);
  }, [chatRoleId]);
}

/**
 * Applies the parameters of the feed's route: selects the role, and requests new posts if the user
 * comes from a chat. While `isEntering` is true, do not show the loaded posts, because they still
 * belong to the previous role.
 */
export function useApplyFeedRouteParams(
  community: UseCommunityResult,
  { refreshAfterChat }: Pick<ReturnType<typeof useFeedRefresh>, 'refreshAfterChat'>,
): { isEntering: boolean } {
  const { contactId, entry } = useRouteParams<FeedRouteParams>();
  const { activeRoleId, activateCommunity } = community;
  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );
  const isEntering = !!contactId && activeRoleId !== contactId;

  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isFeedLoaded = !isEntering && community.isCommunityInfoReady && !community.isLoading;
  const isFromChat = entry === 'chat';
  useRefreshFeedAfterChat(
    isFromChat && isFeedLoaded ? contactId : undefined,
    community,
    refreshAfterChat,
  );
  return { isEntering };
}
