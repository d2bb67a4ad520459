import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { useRouteParams } from '@/core/routes';
import type { useCommunity } from '../data';

/**
 * Comes in with the role that the address names; until it has taken effect, another one's posts
 * are loaded. Who comes from a chat finds new posts, if the community may renew itself.
 */
export function useFeedEntry(
  { activeRoleId, activateCommunity, ...community }: ReturnType<typeof useCommunity>,
  refresh: (source: 'auto') => Promise<void>,
): { isEntering: boolean } {
  const { contactId, entry } = useRouteParams<{ contactId: string; entry: string }>();
  const navigation = useNavigation();
  const handled = useRef<string>(undefined);

  useFocusEffect(
    useCallback(() => {
      if (contactId) activateCommunity(contactId);
    }, [contactId, activateCommunity]),
  );

  const isEntering = !!contactId && activeRoleId !== contactId;
  // Posts that come in later than the refresh begins would count as new.
  const isReady = community.isCommunityInfoReady && !community.isLoading;
  const isDue = entry === 'chat' && !!contactId && !isEntering && isReady;
  useEffect(() => {
    if (!isDue || handled.current === contactId) return;
    handled.current = contactId;
    // Of this screen, also when another one has been opened meanwhile.
    navigation.setParams({ entry: undefined } as never);
    const { autoRefreshBotPosts, autoRefreshNpcPosts } = community.communityInfo!.settings;
    if (community.status === 'IDLE' && (autoRefreshBotPosts || autoRefreshNpcPosts)) {
      void refresh('auto');
    }
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Each visit from a chat is handled once.
  }, [isDue, contactId]);

  return { isEntering };
}
