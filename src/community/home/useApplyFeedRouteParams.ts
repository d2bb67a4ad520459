import { useFocusEffect, useNavigation } from 'expo-router';
import type { NavigationProp } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent } from 'react';
import { useRouteParams } from '@/core/routes';
import type { UseCommunityResult } from '../data';

interface FeedRouteParams {
  /** The role whose community is shown. */
  contactId: string;
  /** "chat" if the user comes from the role's chat, and otherwise missing. */
  entry?: string;
}

/**
 * Selects the role from the route. If the user comes from the role's chat, calls `refreshAfterChat`
 * once, as soon as the existing posts are loaded. While the returned `isEntering` is true, do not
 * show the loaded posts, because they still belong to the previous role.
 */
export function useApplyFeedRouteParams(
  { activeRoleId, activateCommunity, isCommunityInfoReady, isLoading }: UseCommunityResult,
  refreshAfterChat: () => Promise<void>,
): { isEntering: boolean } {
  const { contactId, entry } = useRouteParams<FeedRouteParams>();
  const navigation = useNavigation<NavigationProp<{ feed: { entry?: string } }>>();

  // Select the role each time that this screen gets the focus, because the user may have opened
  // another role's community on top of this screen.
  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );

  const handleVisitFromChat = useEffectEvent(() => {
    // Remove the parameter, so that reloading the page does not count as another visit.
    // `router.setParams` could change the wrong screen, because it always changes the visible
    // screen.
    navigation.setParams({ entry: undefined });
    void refreshAfterChat();
  });
  // Wait until the existing posts are loaded. Otherwise, they would count as new posts.
  const isFeedLoaded = activeRoleId === contactId && isCommunityInfoReady && !isLoading;
  const shouldRefresh = entry === 'chat' && isFeedLoaded;
  useEffect(() => {
    if (shouldRefresh) handleVisitFromChat();
  }, [shouldRefresh]);

  return { isEntering: !!contactId && activeRoleId !== contactId };
}
