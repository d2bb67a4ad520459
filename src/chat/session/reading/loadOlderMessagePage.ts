import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findDownloadedRangeAt, shouldUseDatabase, type MessageTimeRange } from '@/store';
import type { ChatHistoryFetcher } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { readLocalMessagePage } from './localPages';

/*
 * Reads the messages before those that the list shows. This device has all messages of some time
 * ranges ("complete ranges"). Between these ranges, messages may be missing on the device, so they
 * are fetched from the server.
 *
 * Several messages can have the same time, and a page can end between them. So a complete range
 * begins 1 ms after its oldest message, and the next page is requested from the time of that
 * message on. Such a page can repeat messages that the list already shows. `showMessages` ignores
 * duplicates.
 */

interface OlderMessagePage {
  messages: LocalMessage[];
  /** The time range that was fetched from the server. Undefined if the page is from the device. */
  range?: MessageTimeRange;
}

/**
 * Returns the messages before the oldest shown message: from this device if it has all of them,
 * otherwise from the server. If the request fails, returns what this device has, or rejects if
 * there is nothing.
 */
export async function loadOlderMessagePage(chat: ChatController): Promise<OlderMessagePage> {
  const { server } = chat.history;
  const [oldest] = chat.getView().messages;
  if (!oldest) return { messages: [] };
  const readFromDevice = () => readLocalMessagePage(chat.chatId, { beforeId: oldest.id });
  // Without a server conversation, all messages are on this device, so there is nothing to fetch.
  if (!server) return { messages: await readFromDevice() };

  const completePage = await readPageFromDownloadedHistory(server, oldest);
  if (completePage.length > 0) return { messages: completePage };
  try {
    return await fetchOlderMessages(server, oldest);
  } catch (error) {
    // Messages may be missing between this page and the shown messages. `fetchMissingMessages` adds
    // them to the list as soon as the server responds again.
    const incompletePage = await readFromDevice();
    if (incompletePage.length === 0) throw error;
    return { messages: incompletePage };
  }
}

/**
 * Fetches the page before the oldest shown message. Skips pages whose messages were all deleted on
 * this device. Rejects if there is no network or a request fails.
 */
async function fetchOlderMessages(
  server: ChatHistoryFetcher,
  oldest: LocalMessage,
): Promise<OlderMessagePage> {
  const isOnline = await isConnected();
  if (!isOnline) throw new Error('There is no network');
  // Add 1 ms to include messages with the same time as the oldest shown message.
  const firstPage = await server.fetchBefore(oldest.createdAt + 1);
  // If the database is not open yet, the fetched page was not stored, so return the page itself.
  if (!shouldUseDatabase(server.chat.chatId)) return firstPage;

  // The fetched messages are now on this device. Read them from there, because the device may also
  // have messages that are not uploaded yet.
  let { range } = firstPage;
  let stored = await readPageFromDownloadedHistory(server, oldest);
  while (stored.length === 0 && range.from !== 0) {
    ({ range } = await server.fetchBefore(range.from));
    stored = await readPageFromDownloadedHistory(server, oldest);
  }
  // Messages with the same time are sorted by id, and `stored` contains only messages before the
  // oldest shown message. So add the fetched messages with the same time as that message: some of
  // them may come after it, and the list may lack them.
  const sameTime = firstPage.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  return { messages: [...stored, ...sameTime], range };
}

/**
 * Reads the messages before the given message from the device. Stops where messages may be missing
 * on this device.
 */
async function readPageFromDownloadedHistory(
  server: ChatHistoryFetcher,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  const fromTime = await findStartOfGaplessHistory(server, createdAt);
  if (fromTime === undefined) return [];
  return readLocalMessagePage(server.chat.chatId, { beforeId: id, fromTime });
}

/**
 * Finds the time range that contains `time` and whose messages are all on this device. Returns the
 * start of this range, or undefined if there is no such range.
 */
async function findStartOfGaplessHistory(
  server: ChatHistoryFetcher,
  time: number,
): Promise<number | undefined> {
  const completeRanges = await server.getFullyDownloadedHistoryRanges();
  return findDownloadedRangeAt(completeRanges, time)?.from;
}

/**
 * Whether the device or the server has older messages than the chat shows. If the chat shows no
 * messages, returns whether the time range that was just fetched (`fetchedRange`) begins after the
 * start of the chat.
 */
export async function hasOlderMessages(
  chat: ChatController,
  fetchedRange?: MessageTimeRange,
): Promise<boolean> {
  const { server } = chat.history;
  const [oldest] = chat.getView().messages;
  if (!oldest) return fetchedRange !== undefined && fetchedRange.from > 0;
  const older = await readLocalMessagePage(chat.chatId, { beforeId: oldest.id, limit: 1 });
  if (older.length > 0) return true;
  if (!server) return false;
  const completeSince = await findStartOfGaplessHistory(server, oldest.createdAt);
  const reachesChatStart = completeSince === 0;
  return !reachesChatStart;
}
