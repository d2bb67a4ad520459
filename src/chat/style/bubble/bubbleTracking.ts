import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { getGroups } from '@/core/state';
import { getRolePageInfo } from '../getRolePageInfo';

/** The chat whose bubble style the user is editing. */
export type ChatBeingStyled = {
  /** The id of the role or the group on this device. */
  id: string;
} & (
  | { isGroup: true; /** The id of the group's conversation on the server. */ cid: string }
  | { isGroup: false; /** Undefined until the chat has a server conversation. */ cid?: string }
);

function getGroupAnalyticsProperties(id: string, cid: string): AnalyticsProperties {
  const group = getGroups().find((candidate) => candidate.id === id || candidate.cid === cid);
  return {
    group_info: group ? buildGroupTrackInfo(group) : { id: cid, title: '', type: 'GROUP' },
    event_info: { current_page_name: 'CHAT_GROUP_BUBBLE_SETTINGS' },
  };
}

export function trackBubbleStyleClick(
  { isGroup, id, cid }: ChatBeingStyled,
  event: string,
  content_info: AnalyticsProperties['content_info'],
): void {
  const chatProperties = isGroup ? getGroupAnalyticsProperties(id, cid) : {};
  sensorTrack.click(event, { ...chatProperties, content_info });
}

export function useTrackBubbleStylePageView({ isGroup, id, cid }: ChatBeingStyled): void {
  // The id of a role's conversation may arrive later, which must not count as another page view.
  const groupCid = isGroup ? cid : undefined;
  useFocusEffect(
    useCallback(
      () =>
        groupCid === undefined
          ? sensorTrack.enterPage('/chat/chat-bubble', getRolePageInfo(id))
          : sensorTrack.enterPage(
              '/chat/chat-bubble',
              {},
              getGroupAnalyticsProperties(id, groupCid),
            ),
      [id, groupCid],
    ),
  );
}
