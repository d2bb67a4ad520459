import { apiClient, type ApiRequestOptions } from '@/core/api';
import type { BackendMessage, FetchedBackendMessage, MessageUploadResult } from './serverTypes';

export const DEFAULT_CHAT_PAGE_LIMIT = 20;

/**
 * Selects the page of messages to fetch. Use `beforeTimestamp` for the messages before a time, or
 * the `loadMoreKey` of the last response for its next page. By default, the newest messages are
 * fetched.
 */
type ChatPageRequest = { limit?: number } & (
  | { beforeTimestamp: number; loadMoreKey?: never }
  | { beforeTimestamp?: never; loadMoreKey?: string | null }
);

export interface ServerMessagePage {
  /** Newest first. */
  messages: FetchedBackendMessage[];
  hasMore: boolean;
  /** The key for requesting the next, older page. */
  loadMoreKey?: string;
}

export interface ChatDetails extends ChatPersonalization {
  createdAt: string;
  /** When the chat was last cleared. Messages from before that time are hidden. */
  clearMessagesTs?: number;
}

interface BubbleColors {
  backgroundColor: string;
  borderColor: string;
  textColor: string;
}

/** Colours in the form `#ff9cbe`. The right bubble is the user's, the left one the role's. */
export interface CustomChatBubbleConfig {
  leftBubble: BubbleColors;
  rightBubble: BubbleColors;
}

export interface ChatPersonalization {
  chatBubbleSource?: 'DEFAULT' | 'CUSTOM' | 'STORE_ITEM';
  chatBubbleItemId?: string | null;
  customChatBubbleConfig?: CustomChatBubbleConfig | null;
  /** The id of the style for read receipts. Null removes the style. */
  readStyleItemId?: string | null;
}

export const getChatMessages = (
  cid: string,
  { beforeTimestamp, loadMoreKey, limit }: ChatPageRequest = {},
  options?: ApiRequestOptions,
) =>
  apiClient.get<ServerMessagePage>(
    '/v1/chat/messages/query/messages/actions',
    {
      cid,
      loadMoreKey: beforeTimestamp === undefined ? (loadMoreKey ?? '') : String(beforeTimestamp),
      limit: limit || DEFAULT_CHAT_PAGE_LIMIT,
    },
    options,
  );

export const syncMessages = (
  cid: string,
  messages: BackendMessage[],
  options?: ApiRequestOptions,
) =>
  apiClient.post<{ results: MessageUploadResult[] }>(
    '/v1/chat/sync/messages/batch-import',
    { cid, messages },
    options,
  );

/**
 * Returns the conversation id of each role. The server first creates missing conversations. Despite
 * its name, this function sends no messages.
 */
export const batchImportMessages = (options?: ApiRequestOptions) =>
  apiClient.post<{ results: { botId: string; cid: string }[] }>(
    '/v1/chat/sync/conversations/batch-import',
    {},
    options,
  );

export const deleteMessagesApi = (
  cid: string,
  clientMessageIds: string[],
  options?: ApiRequestOptions,
) =>
  apiClient.delete('/v1/chat/messages/manage/batch', {
    ...options,
    data: { cid, clientMessageIds },
  });

export const editChatApi = (
  cid: string,
  clientMessageId: string,
  content: object,
  options?: ApiRequestOptions,
) => apiClient.put('/v1/chat/messages/manage/edit', { cid, clientMessageId, content }, options);

export const recallChatApi = (cid: string, clientMessageId: string, options?: ApiRequestOptions) =>
  apiClient.post('/v1/chat/messages/manage/recall', { cid, clientMessageId }, options);

/**
 * Unlocks a message that a role has recalled, so that the user can read it. Repeating the request
 * is safe, because the server charges the user only once.
 */
export const peekRecalledMessageApi = (cid: string, clientMessageId: string) =>
  apiClient.post('/v1/chat/messages/manage/peek', { cid, clientMessageId }, { isRepeatable: true });

export const clearServerChatMessages = (cid: string) =>
  apiClient.post<{ clearMessagesTs?: number }>('/v1/chat/conversations/manage/clear', { cid });

export const getChatDetails = (cid: string, options?: ApiRequestOptions) =>
  apiClient.get<ChatDetails>('/v1/chat/conversations/query/details', { cid }, options);

export const updateConversationPersonalization = (body: { cid: string } & ChatPersonalization) =>
  apiClient.put('/v1/chat/conversations/preferences/personalization', body);

/**
 * Changes the bubbles of a chat, its style for read receipts, or both. Requests that change the
 * bubbles also contain the style for read receipts. This function fetches that style, because the
 * user may have changed it on another device.
 */
export async function changeChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  const { readStyleItemId } =
    changes.readStyleItemId === undefined ? await getChatDetails(cid) : changes;
  await updateConversationPersonalization({ cid, ...changes, readStyleItemId });
}

/** Reports that the upload of the device's chat history is complete. */
export const markImportedToServer = () => apiClient.post('/v1/chat/sync/mark-imported', {});

/**
 * Fetches the flag `memoryImported`, which is true if a device has uploaded the account's older
 * memories. Each account needs this upload only once.
 */
export const getImportedStatus = () =>
  apiClient.get<{ memoryImported?: boolean }>('/v1/chat/preference');
