import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { getGroups } from '@/core/state';
import { getRolePageInfo } from '../getRolePageInfo';

/** The chat whose bubble style the user is editing. */
export interface ChatBeingStyled {
  isGroup: boolean;
  /** The id of the role or the group on this device. */
  id: string;
  /**
   * The id of the chat's conversation on the server, which stores the style. Undefined until the
   * server knows the chat.
   */
  cid?: string;
}

function getGroupAnalyticsProperties({ isGroup, id, cid }: ChatBeingStyled): AnalyticsProperties {
  if (!isGroup) return {};
  const group = getGroups().find((candidate) => candidate.id === id || candidate.cid === cid);
  return {
    group_info: group ? buildGroupTrackInfo(group) : { id: cid, title: '', type: 'GROUP' },
    event_info: { current_page_name: 'CHAT_GROUP_BUBBLE_SETTINGS' },
  };
}

export const trackBubbleStyleClick = (
  chat: ChatBeingStyled,
  event: string,
  content_info: AnalyticsProperties['content_info'],
): void => sensorTrack.click(event, { ...getGroupAnalyticsProperties(chat), content_info });

export function useTrackBubbleStylePageView({ isGroup, id, cid }: ChatBeingStyled): void {
  // The id of a role's conversation may arrive later, which must not count as another page view.
  const groupCid = isGroup ? cid : undefined;
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/chat-bubble');
      sensorTrack.updatePageInfo(isGroup ? {} : getRolePageInfo(id));
      sensorTrack.pageView(getGroupAnalyticsProperties({ isGroup, id, cid: groupCid }));
      // This does not clear the page info of the next screen, because Expo Router cleans up this
      // effect before it runs the focus effects of the next screen.
      return () => sensorTrack.clearPageInfo();
    }, [isGroup, id, groupCid]),
  );
}
