import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import type { useCommunity } from '../data';

/**
 * Handles the parameters of the feed's route:
 * - `contactId` selects the role whose community is shown.
 * - `entry=chat` means that the user comes from a chat. The feed then requests new posts once, if
 *   the community's settings allow automatic posts.
 *
 * `isEntering` is true until the role is selected. Until then, `useCommunity` returns the posts of
 * the previously selected role.
 */
export function useFeedEntry(
  { activeRoleId, activateCommunity, ...community }: ReturnType<typeof useCommunity>,
  refresh: (source: 'auto') => Promise<void>,
): { isEntering: boolean } {
  const { contactId, entry } = useRouteParams<{ contactId: string; entry: string }>();
  const navigation = useNavigation();
  const handledContactId = useRef<string>(undefined);

  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );

  const isEntering = !!contactId && activeRoleId !== contactId;
  // Refresh only after the existing posts are loaded. Otherwise they would count as new posts.
  const isLoaded = community.isCommunityInfoReady && !community.isLoading;
  const shouldHandleEntry = entry === 'chat' && !!contactId && !isEntering && isLoaded;
  const settings = community.communityInfo?.settings;
  useEffect(() => {
    if (!shouldHandleEntry || !settings || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // Do not use `router.setParams`, which changes the parameters of the visible screen. By now,
    // another screen may be visible. The cast is needed because `useNavigation` does not know the
    // parameters of the route.
    navigation.setParams({ entry: undefined } as never);
    const isAutomatic = settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;
    if (community.status === 'IDLE' && isAutomatic) void refresh('auto');
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Handle each visit from a chat once.
  }, [shouldHandleEntry, contactId]);

  return { isEntering };
}
