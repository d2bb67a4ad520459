import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { getGroups, atomStore, contactsAtom } from '@/core/state';

/**
 * The chat whose bubble style the user is editing. `id` is the role's contact id or the group's id.
 * `groupCid` is only set for groups.
 */
export interface ChatIds {
  id: string;
  groupCid?: string;
}

/**
 * Returns the properties of a group for analytics events. Returns an empty object for chats with a
 * single role.
 */
function getGroupAnalyticsProperties({ id, groupCid }: ChatIds): AnalyticsProperties {
  if (!groupCid) return {};
  const group = getGroups().find((candidate) => candidate.id === id || candidate.cid === groupCid);
  return {
    group_info: group ? buildGroupTrackInfo(group) : { id: groupCid, title: '', type: 'GROUP' },
    event_info: { current_page_name: 'CHAT_GROUP_BUBBLE_SETTINGS' },
  };
}

export const trackBubbleStyleClick = (
  chat: ChatIds,
  event: string,
  content_info: AnalyticsProperties['content_info'],
): void => sensorTrack.click(event, { ...getGroupAnalyticsProperties(chat), content_info });

export function useTrackBubbleStylePageView({ id, groupCid }: ChatIds): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/chat-bubble');
      if (groupCid) sensorTrack.clearPageInfo();
      else {
        const contact = atomStore.get(contactsAtom).find((role) => role.id === id);
        sensorTrack.updatePageInfo({
          id: contact?.id ?? '',
          title: contact?.name ?? '',
          type: 'ROLE',
        });
      }
      sensorTrack.pageView(getGroupAnalyticsProperties({ id, groupCid }));
      return () => sensorTrack.clearPageInfo();
    }, [id, groupCid]),
  );
}
