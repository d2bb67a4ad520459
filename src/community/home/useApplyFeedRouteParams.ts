import { useFocusEffect, useNavigation } from 'expo-router';
import type { NavigationProp } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import { canRefreshAutomatically, type UseCommunityResult } from '../data';
import type { useFeedRefresh } from './useFeedRefresh';

interface FeedRouteParams {
  /** The role whose community is shown. */
  contactId: string;
  /** "chat" if the user comes from the chat with this role. The feed then requests new posts. */
  entry: string;
}

/**
 * Requests new posts when the user comes from a chat, if the settings allow automatic posts. Waits
 * while `isEntering` is true, because the feed still contains the previous role's posts.
 */
function useRefreshFeedAfterChat(
  { communityInfo, isCommunityInfoReady, isLoading }: UseCommunityResult,
  isEntering: boolean,
  refreshAfterChat: () => Promise<void>,
): void {
  const { contactId, entry } = useRouteParams<FeedRouteParams>();
  const navigation = useNavigation<NavigationProp<{ feed: { entry?: string } }>>();
  const isFromChat = entry === 'chat' && !!contactId;
  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isLoaded = !isEntering && isCommunityInfoReady && !isLoading;
  const shouldHandleVisit = isFromChat && isLoaded;

  /**
   * The role from whose chat the user came last time. If the user comes from the same chat again,
   * no new posts are requested.
   */
  const handledContactId = useRef<string>(undefined);
  const handleVisit = useEffectEvent(() => {
    if (!communityInfo || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // Remove the parameter, so that reloading the page does not count as another visit.
    // `router.setParams` could change the wrong screen, because it always changes the visible
    // screen.
    navigation.setParams({ entry: undefined });
    if (canRefreshAutomatically(communityInfo)) void refreshAfterChat();
  });
  useEffect(() => {
    if (shouldHandleVisit) handleVisit();
  }, [contactId, shouldHandleVisit]);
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
  const { contactId } = useRouteParams<FeedRouteParams>();
  const { activeRoleId, activateCommunity } = community;
  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );
  const isEntering = !!contactId && activeRoleId !== contactId;
  useRefreshFeedAfterChat(community, isEntering, refreshAfterChat);
  return { isEntering };
}
