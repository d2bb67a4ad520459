import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getChatMessages } from '../chatMessagesApi';
import type { FetchedBackendMessage } from '../serverTypes';
import { getTimeJustAfterMessage } from './historyGaps';

export interface FetchedMessagePage {
  /** Newest first. */
  messages: FetchedBackendMessage[];
  hasMore: boolean;
}

export const fetchNewestMessages = (cid: string): Promise<FetchedMessagePage> =>
  getChatMessages(cid, {}, WITHOUT_ERROR_TOASTS);

/**
 * Fetches the page of messages before a time. If all messages of this page have the same time, also
 * fetches older pages. Rejects if a request fails.
 */
export async function fetchMessagesBefore(
  cid: string,
  time: number,
  limit: number,
): Promise<FetchedMessagePage> {
  let page = await getChatMessages(cid, { beforeTimestamp: time, limit }, WITHOUT_ERROR_TOASTS);
  const messages = [...page.messages];
  // The caller's next request includes the time of the oldest fetched message, because the server
  // may have more messages with this time. If all fetched messages have the same time, the caller
  // would repeat this request, so fetch the older pages here.
  while (page.hasMore && getTimeJustAfterMessage(messages.at(-1)) >= time) {
    const { loadMoreKey } = page;
    // Without a key, the older messages cannot be fetched.
    if (!loadMoreKey) return { messages, hasMore: false };
    page = await getChatMessages(cid, { loadMoreKey, limit }, WITHOUT_ERROR_TOASTS);
    messages.push(...page.messages);
  }
  return { messages, hasMore: page.hasMore };
}
