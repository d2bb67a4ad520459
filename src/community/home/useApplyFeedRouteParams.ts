import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import { canRefreshAutomatically, type useCommunity } from '../data';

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
  community: ReturnType<typeof useCommunity>,
  refresh: (source: 'auto') => Promise<void>,
): { isEntering: boolean } {
  const { activeRoleId, activateCommunity, communityInfo } = community;
  const { contactId, entry } = useRouteParams<{ contactId: string; entry: string }>();
  const navigation = useNavigation();

  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );
  const isEntering = !!contactId && activeRoleId !== contactId;

  const isFromChat = entry === 'chat' && !!contactId;
  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isLoaded = community.isCommunityInfoReady && !community.isLoading;
  const shouldHandleVisit = isFromChat && !isEntering && isLoaded;
  /**
   * The last role for which a visit from a chat has been handled. If the user comes from the same
   * chat again while this screen exists, no more posts are requested.
   */
  const handledContactId = useRef<string>(undefined);
  const handleVisitFromChat = useEffectEvent(() => {
    if (!communityInfo || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // Do not use `router.setParams`, which changes the parameters of the visible screen. By now,
    // another screen may be visible. The cast is needed because `useNavigation` does not know the
    // parameters of the route.
    navigation.setParams({ entry: undefined } as never);
    if (canRefreshAutomatically(communityInfo)) void refresh('auto');
  });
  useEffect(() => {
    if (shouldHandleVisit) handleVisitFromChat();
  }, [shouldHandleVisit, contactId]);

  return { isEntering };
}
