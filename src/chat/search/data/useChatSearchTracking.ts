/*
 * Sends the analytics events of the search screens. Each event combines the chat's properties, the
 * event's own properties, the session id and the page name. Gaining focus joins the shared search
 * session, sets the path and reports a visit, and losing focus gives the session up again.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo } from 'react';
import {
  buildGroupTrackInfo,
  getFailureReason,
  sensorTrack,
  type AnalyticsProperties,
} from '@/core/analytics';
import { getContacts, getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { createMessageFieldGetters } from '../content/contentFields';
import {
  endSearchSessionIfLastScreen,
  getSearchSessionId,
  startOrContinueSearchSession,
} from './searchSession';
import type { ChatSearchContext } from './useChatSearchContext';

/**
 * Both filters share one path, but their events still differ in current_page_name.
 */
const ANALYTICS_PATHS_BY_PAGE = {
  CHAT_SEARCH: '/chat/search',
  CHAT_SEARCH_DATE: '/chat/search/date',
  CHAT_SEARCH_TRANSFER: '/chat/search/filter',
  CHAT_SEARCH_GIFT: '/chat/search/filter',
  CHAT_SEARCH_MEMBERS: '/chat/search/members',
  CHAT_SEARCH_MEMBER: '/chat/search/member',
} as const;

export type ChatSearchPageName = keyof typeof ANALYTICS_PATHS_BY_PAGE;

interface SearchOutcomeForAnalytics {
  type: 'success' | 'empty' | 'failed';
  content: string;
}

/**
 * A group id takes precedence over the chat id. If the group or contact is not found, the event is
 * sent without chat properties.
 */
function getChatAnalyticsProperties({ chatId, groupId }: ChatSearchContext): AnalyticsProperties {
  if (groupId) {
    const group = getGroupById(groupId);
    // Analytics identify a chat by its id and its name, so leave out groups without a name.
    return group?.name ? { group_info: buildGroupTrackInfo(group) } : {};
  }
  const contact = getContacts().find(({ id }) => id === chatId);
  return contact ? { page_info: { id: contact.id, title: contact.name, type: 'ROLE' } } : {};
}

/**
 * Values that are neither errors nor strings, such as { code: 5 }, become "unknown".
 */
export function getChatSearchTrackErrorMessage(error: unknown): string {
  return error instanceof Error || typeof error === 'string' ? getFailureReason(error) : 'unknown';
}

export type ChatSearchTracking = ReturnType<typeof useChatSearchTracking>;

/**
 * Sends an analytics event when the user visits a search screen. Returns functions that send other
 * events.
 */
export function useChatSearchTracking(
  page: ChatSearchPageName,
  { chatId, groupId }: ChatSearchContext,
) {
  // Memoised because the focus effect depends on this object: a new one at each render would run
  // the effect again and count further visits.
  const events = useMemo(() => {
    // Runs for each event, so the session id is the one valid at that moment. event_info comes
    // last and cannot be overwritten by the passed properties.
    const describe = (properties?: AnalyticsProperties): AnalyticsProperties => ({
      ...getChatAnalyticsProperties({ chatId, groupId }),
      ...properties,
      event_info: { session_id: getSearchSessionId(), current_page_name: page },
    });
    const click = (event: string, properties?: AnalyticsProperties) =>
      sensorTrack.click(event, describe(properties));
    return {
      trackVisit: () => sensorTrack.pageView(describe()),
      trackSubmit: () => click('chat_search_submit'),
      trackFilterClick: (type: 'date' | 'transfer' | 'gift' | 'member') =>
        click('chat_search_filter_click', { content_info: { type } }),
      trackItemClick: (type: 'date' | 'member') =>
        click('chat_search_item_click', { content_info: { type } }),
      // Messages whose content yields no type are reported as "text".
      trackResultClick: (message: LocalMessage) =>
        click('chat_search_result_click', {
          content_info: { id: message.id, type: 'MESSAGE' },
          content_add_info: { type: createMessageFieldGetters(message).type || 'text' },
        }),
      trackResultShow: (result: SearchOutcomeForAnalytics) =>
        sensorTrack.view('chat_search_result_show', describe({ content_info: result })),
    };
  }, [page, chatId, groupId]);

  useFocusEffect(
    useCallback(() => {
      // Must come before trackVisit, which reads the session id for its event.
      startOrContinueSearchSession();
      sensorTrack.setPathname(ANALYTICS_PATHS_BY_PAGE[page]);
      events.trackVisit();
      // Returned as the cleanup, so each start is matched by one end and the count of open screens
      // stays balanced.
      return endSearchSessionIfLastScreen;
    }, [page, events]),
  );
  return events;
}
