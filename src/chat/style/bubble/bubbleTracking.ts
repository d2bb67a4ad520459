import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack, type TrackProperties } from '@/core/analytics';
import { getGroups, store, contactsAtom } from '@/core/state';

/**
 * The chat whose bubbles are edited. `id` is a role's contact id or a group's id; only groups have
 * a `groupCid`.
 */
export interface BubbleChat {
  id: string;
  groupCid?: string;
}

/** Returns the analytics properties that identify a group. Empty for 1:1 chats. */
function describeGroup({ id, groupCid }: BubbleChat): TrackProperties {
  if (!groupCid) return {};
  const group = getGroups().find((candidate) => candidate.id === id || candidate.cid === groupCid);
  return {
    group_info: group ? buildGroupTrackInfo(group) : { id: groupCid, title: '', type: 'GROUP' },
    event_info: { current_page_name: 'CHAT_GROUP_BUBBLE_SETTINGS' },
  };
}

export const trackBubbleClick = (
  chat: BubbleChat,
  event: string,
  content_info: TrackProperties['content_info'],
): void => sensorTrack.click(event, { ...describeGroup(chat), content_info });

export function useBubblePageView({ id, groupCid }: BubbleChat): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/chat-bubble');
      if (groupCid) sensorTrack.clearPageInfo();
      else {
        const contact = store.get(contactsAtom).find((role) => role.id === id);
        sensorTrack.updatePageInfo({
          id: contact?.id ?? '',
          title: contact?.name ?? '',
          type: 'ROLE',
        });
      }
      sensorTrack.pageView(describeGroup({ id, groupCid }));
      return () => sensorTrack.clearPageInfo();
    }, [id, groupCid]),
  );
}
