import { useFocusEffect, useNavigation } from 'expo-router';
import type { NavigationProp } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import { canRefreshAutomatically, type Community } from '../data';
import type { useFeedRefresh } from './useFeedRefresh';

interface FeedRouteParams {
  /** The role whose community is shown. */
  contactId: string;
  /** "chat" if the user comes from the chat with this role. */
  entry: string;
}

/**
 * Requests new posts once after the user has come from a chat (`entry=chat`), if the community's
 * settings allow automatic posts. `isEntering` is true while `community` still belongs to the
 * previously selected role.
 */
function useRefreshFeedAfterChat(
  { communityInfo, isCommunityInfoReady, isLoading }: Community,
  isEntering: boolean,
  refreshAfterChat: () => Promise<void>,
): void {
  const { contactId, entry } = useRouteParams<FeedRouteParams>();
  const navigation = useNavigation<NavigationProp<{ feed: { entry?: string } }>>();
  const isFromChat = entry === 'chat' && !!contactId;
  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isLoaded = !isEntering && isCommunityInfoReady && !isLoading;
  const shouldHandleVisit = isFromChat && isLoaded;

  /** If the user comes from the same chat again while this screen exists, request no more posts. */
  const handledContactId = useRef<string>(undefined);
  const handleVisit = useEffectEvent(() => {
    if (!communityInfo || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // Remove the parameter, so that reloading the page in a browser does not count as another
    // visit. Do not use `router.setParams`, because it changes the visible screen, which may not be
    // this one.
    navigation.setParams({ entry: undefined });
    if (canRefreshAutomatically(communityInfo)) void refreshAfterChat();
  });
  useEffect(() => {
    if (shouldHandleVisit) handleVisit();
  }, [contactId, shouldHandleVisit]);
}

/**
 * Handles the parameters of the feed's route: selects the role each time that the screen gets the
 * focus, and requests new posts if the user comes from a chat.
 *
 * `isEntering` is true until the role is selected. Until then, `useCommunity` returns the posts of
 * the previously selected role.
 */
export function useApplyFeedRouteParams(
  community: Community,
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
