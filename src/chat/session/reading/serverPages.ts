import { getCidByChatId } from '@/core/state';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getChatDetails, getChatMessages, type ServerMessagePage } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { storeServerMessages, type StoredPage } from './storeServerMessages';

/** Messages that came from the server and are stored. */
export interface ServerPage extends StoredPage {
  /** The server has older ones. */
  hasMore: boolean;
  /** What was created up to then is cleared. */
  clearMessagesTs?: number;
}

const NOTHING: ServerPage = { messages: [], hasMore: false };

/** The newest messages that the server has. */
export async function fetchLatestFromServer(chat: OpenChat): Promise<ServerPage> {
  const { chatId } = chat;
  const cid = requireCid(chatId);
  const [newest, { clearMessagesTs }] = await Promise.all([
    getChatMessages(cid),
    getChatDetails(cid),
  ]);
  const first = filterMessagesByClearTs(newest, clearMessagesTs);
  const page = await readUntilKnown(chat, cid, first, clearMessagesTs);
  chat.requireCurrent();
  const stored = await storeServerMessages(chatId, cid, page.messages);
  if (shouldUseDatabase(chatId)) {
    const { loadMoreKey: serverCursor } = page;
    const lastSyncedAt = Date.now();
    await MessageRepository.updateSyncMeta(chatId, { serverCursor, lastSyncedAt, clearMessagesTs });
  }
  return { ...stored, hasMore: page.hasMore, clearMessagesTs };
}

/** The server's messages before a time. */
export async function fetchMoreByTimestamp(
  chat: OpenChat,
  beforeTimestamp: number,
): Promise<ServerPage> {
  const { chatId } = chat;
  const cid = requireCid(chatId);
  const { clearMessagesTs } = shouldUseDatabase(chatId)
    ? await MessageRepository.getSyncMeta(chatId)
    : {};
  if (clearMessagesTs && beforeTimestamp <= clearMessagesTs) return NOTHING;

  const older = await getChatMessages(cid, { beforeTimestamp });
  chat.requireCurrent();
  const page = filterMessagesByClearTs(older, clearMessagesTs);
  return { ...(await storeServerMessages(chatId, cid, page.messages)), hasMore: page.hasMore };
}

function requireCid(chatId: string): string {
  const cid = getCidByChatId(chatId);
  if (!cid) throw new Error('Cid is not found');
  return cid;
}

function filterMessagesByClearTs(
  page: ServerMessagePage,
  clearMessagesTs: number | undefined,
): ServerMessagePage {
  if (!clearMessagesTs) return page;
  const messages = page.messages.filter((message) => message.clientMessageTs > clearMessagesTs);
  return { ...page, messages, hasMore: page.hasMore && messages.length > 0 };
}

/**
 * After a while on another device, the newest page may not reach back to what is stored here. The
 * pages between are read too, or the chat would keep a hole that no paging fills.
 */
async function readUntilKnown(
  chat: OpenChat,
  cid: string,
  newest: ServerMessagePage,
  clearMessagesTs: number | undefined,
): Promise<ServerMessagePage> {
  let page = newest;
  while (page.hasMore && page.loadMoreKey && (await isDetached(chat.chatId, page))) {
    chat.requireCurrent();
    const next = await getChatMessages(cid, { loadMoreKey: page.loadMoreKey });
    const older = filterMessagesByClearTs(next, clearMessagesTs);
    page = { ...older, messages: [...page.messages, ...older.messages] };
  }
  return page;
}

/** The device has older messages, but not the one with which the page ends. */
async function isDetached(chatId: string, { messages }: ServerMessagePage): Promise<boolean> {
  const oldest = messages.at(-1);
  if (!oldest || !shouldUseDatabase(chatId)) return false;
  if (await MessageRepository.getById(oldest.clientMessageId)) return false;
  const beforeTime = oldest.clientMessageTs;
  return (await MessageRepository.getMessages(chatId, { beforeTime, limit: 1 })).length > 0;
}
