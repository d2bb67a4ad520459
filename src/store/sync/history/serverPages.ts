import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getChatDetails, getChatMessages } from '../chatMessagesApi';
import type { FetchedBackendMessage } from '../serverTypes';
import { getTimeJustAfterMessage } from './historyGaps';

export interface FetchedMessagePage {
  /** Newest first. */
  messages: FetchedBackendMessage[];
  hasMore: boolean;
}

/**
 * Fetches the time at which the user last cleared the chat, or 0. The app must hide all older
 * messages, because the server still returns them.
 */
export async function fetchLastChatClearingTime(cid: string): Promise<number> {
  const { clearMessagesTs } = await getChatDetails(cid, WITHOUT_ERROR_TOASTS);
  return clearMessagesTs ?? 0;
}

export const fetchNewestMessages = (cid: string): Promise<FetchedMessagePage> =>
  getChatMessages(cid, {}, WITHOUT_ERROR_TOASTS);

/**
 * If all messages of a page have the same time, also fetches older pages. Otherwise, the caller
 * would request the same page again and again. Rejects if a request fails.
 */
export async function fetchMessagesBefore(
  cid: string,
  time: number,
  limit: number,
): Promise<FetchedMessagePage> {
  let page = await getChatMessages(cid, { beforeTimestamp: time, limit }, WITHOUT_ERROR_TOASTS);
  const messages = [...page.messages];
  /**
   * Whether the caller's next request would return the same page. That request includes the time of
   * the oldest fetched message, because the server may have more messages with the same time.
   */
  const wouldRepeatRequest = () => getTimeJustAfterMessage(messages.at(-1)) >= time;
  while (page.hasMore && wouldRepeatRequest()) {
    const { loadMoreKey } = page;
    // Without a key, the older messages cannot be fetched.
    if (!loadMoreKey) return { messages, hasMore: false };
    page = await getChatMessages(cid, { loadMoreKey, limit }, WITHOUT_ERROR_TOASTS);
    messages.push(...page.messages);
  }
  return { messages, hasMore: page.hasMore };
}

/**
 * Returns the messages of the page without those that the user has cleared. `isOldest` is true if
 * the chat has no older messages to show.
 */
export function omitMessagesBeforeLastChatClearing(
  page: FetchedMessagePage,
  clearMessagesTs: number,
): { messages: FetchedBackendMessage[]; isOldest: boolean } {
  const messages = page.messages.filter((message) => message.clientMessageTs > clearMessagesTs);
  const hasClearedMessages = messages.length < page.messages.length;
  const isOldest = !page.hasMore || page.messages.length === 0 || hasClearedMessages;
  return { messages, isOldest };
}
