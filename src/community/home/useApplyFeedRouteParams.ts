import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import { canRefreshAutomatically, type useCommunity } from '../data';

type Community = ReturnType<typeof useCommunity>;

/**
 * Selects the role from the route each time that the screen gets the focus. Returns true until that
 * role is selected.
 */
function useSelectRoleFromRoute(
  contactId: string | undefined,
  { activeRoleId, activateCommunity }: Community,
): boolean {
  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );
  return !!contactId && activeRoleId !== contactId;
}

/**
 * Requests new posts once when `contactId` is set, which means that the user comes from the chat
 * with that role. Does nothing if the community's settings do not allow automatic posts.
 */
function useRefreshAfterChat(
  contactId: string | undefined,
  communityInfo: Community['communityInfo'],
  refresh: (source: 'auto') => Promise<void>,
): void {
  const navigation = useNavigation();
  /**
   * The role whose chat the user came from last time. If the user comes from the same chat again
   * while this screen exists, request no further posts.
   */
  const handledContactId = useRef<string>(undefined);
  const handleVisitFromChat = useEffectEvent(() => {
    if (!communityInfo || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // Remove the parameter, so that reloading the page in a browser does not count as another
    // visit. Do not use `router.setParams`, because it changes the visible screen, which may not be
    // this one. The cast is needed because `useNavigation` does not know the parameters of the
    // route.
    navigation.setParams({ entry: undefined } as never);
    if (canRefreshAutomatically(communityInfo)) void refresh('auto');
  });
  useEffect(() => {
    if (contactId) handleVisitFromChat();
  }, [contactId]);
}

/**
 * Handles the parameters of the feed's route:
 * - `contactId` selects the role whose community is shown.
 * - `entry=chat` means that the user comes from a chat. The feed then requests new posts once, if
 *   the community's settings allow automatic posts.
 *
 * `isEntering` is true until the role is selected. Until then, `useCommunity` returns the posts of
 * the previously selected role.
 */
export function useApplyFeedRouteParams(
  community: Community,
  refresh: (source: 'auto') => Promise<void>,
): { isEntering: boolean } {
  const { contactId, entry } = useRouteParams<{ contactId: string; entry: string }>();
  const isEntering = useSelectRoleFromRoute(contactId, community);

  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isLoaded = community.isCommunityInfoReady && !community.isLoading;
  const canHandleVisit = entry === 'chat' && !isEntering && isLoaded;
  useRefreshAfterChat(canHandleVisit ? contactId : undefined, community.communityInfo, refresh);

  return { isEntering };
}
