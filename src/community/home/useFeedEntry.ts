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
 * `isEntering` is true until the role is selected. Until then the posts of another role are loaded.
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
  // Wait until the posts are loaded. Posts that appear after the refresh has begun count as new.
  const isLoaded = community.isCommunityInfoReady && !community.isLoading;
  const shouldHandleEntry = entry === 'chat' && !!contactId && !isEntering && isLoaded;
  const settings = community.communityInfo?.settings;
  useEffect(() => {
    if (!shouldHandleEntry || !settings || handledContactId.current === contactId) return;
    handledContactId.current = contactId;
    // `router.setParams` would change the visible screen, which may be another one by now.
    // The cast is needed because `useNavigation` does not know the parameters of the route.
    navigation.setParams({ entry: undefined } as never);
    const isAutomatic = settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;
    if (community.status === 'IDLE' && isAutomatic) void refresh('auto');
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Handle each visit from a chat once.
  }, [shouldHandleEntry, contactId]);

  return { isEntering };
}
