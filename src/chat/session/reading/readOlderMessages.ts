import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findHistoryRange, shouldUseDatabase } from '@/store';
import type { HistoryPage, ServerHistory } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { readLocalPage } from './localPages';

/** Messages from the device, or a page from the server with all its fields. */
type OlderPage = Pick<HistoryPage, 'messages'> & Partial<HistoryPage>;

/**
 * Reads older messages from the device if no message is missing there. Otherwise fetches a page
 * from the server first. If the request fails, returns the messages that the device has, or rejects
 * if there are none.
 */
export async function readOlderMessages({
  chatId,
  history,
  getView,
}: OpenChat): Promise<OlderPage> {
  const [oldest] = getView().messages;
  if (!oldest) return { messages: [] };
  const readFromDevice = () => readLocalPage(chatId, { beforeId: oldest.id });
  const { server } = history;
  // Without a server conversation, all messages are on this device, so there is nothing to fetch.
  if (!server) return { messages: await readFromDevice() };

  const completePage = await readCompletePage(server, oldest);
  if (completePage.length > 0) return { messages: completePage };

  try {
    const isOnline = await isConnected();
    if (!isOnline) throw new Error('There is no network');
    return await fetchOlderMessages(server, oldest);
  } catch (error) {
    const incompletePage = await readFromDevice();
    if (incompletePage.length === 0) throw error;
    return { messages: incompletePage };
  }
}

/**
 * Fetches the page before the oldest shown message. If all messages of that page were deleted on
 * this device, fetches further pages. Rejects if a request fails.
 */
async function fetchOlderMessages(server: ServerHistory, oldest: LocalMessage): Promise<OlderPage> {
  let page = await server.fetchBefore(oldest.createdAt + 1);
  // Include messages with the same time as the oldest shown message, since they may belong before
  // it.
  const sameTime = page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  while (shouldUseDatabase(server.chat.chatId)) {
    // The fetched page is stored now. Read it from the device, which leaves out deleted messages.
    const stored = await readCompletePage(server, oldest);
    const isChatStart = page.range.from === 0;
    if (stored.length > 0 || isChatStart) return { ...page, messages: [...stored, ...sameTime] };
    page = await server.fetchBefore(page.range.from);
  }
  // The database is not open, so the page could not be stored. Return the messages as the server
  // has sent them.
  return page;
}

/**
 * Reads the messages before the given message from the device. Stops at the first gap in the stored
 * history, because the server has messages there that the device lacks.
 */
async function readCompletePage(
  server: ServerHistory,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  const complete = findHistoryRange(await server.getCompleteRanges(), createdAt);
  if (!complete) return [];
  // `afterTime` excludes messages of exactly that time, so subtract 1 ms to include `from`.
  return readLocalPage(server.chat.chatId, { beforeId: id, afterTime: complete.from - 1 });
}
