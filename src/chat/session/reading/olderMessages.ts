import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findDownloadedRangeAt, shouldUseDatabase } from '@/store';
import type { ChatHistoryFetcher } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { readLocalMessagePage } from './localPages';

/**
 * Returns a page of messages before the oldest shown message: from this device if it has all of
 * them, otherwise from the server. May repeat messages that the list already shows. If the server
 * cannot be reached, returns what this device has, or rejects if that is nothing.
 */
export async function loadOlderMessagePage(
  chat: ChatController,
  oldest: LocalMessage,
): Promise<LocalMessage[]> {
  const { server } = chat.history;
  const readFromDevice = () => readLocalMessagePage(chat.chatId, { beforeId: oldest.id });
  // Without a server conversation, all messages are on this device, so there is nothing to fetch.
  if (!server) return readFromDevice();
  try {
    return await readOrFetchOlderMessages(server, oldest);
  } catch (error) {
    // Messages may be missing between this page and the shown messages. `fetchMissingMessages` adds
    // them to the list as soon as the server responds again.
    const incompletePage = await readFromDevice();
    if (incompletePage.length === 0) throw error;
    return incompletePage;
  }
}

/**
 * Reads the page before `oldest` from this device. If messages may be missing there, first fetches
 * them from the server. Resolves to an empty list only if the chat has no older messages. Rejects
 * if there is no network or a request fails.
 */
async function readOrFetchOlderMessages(
  server: ChatHistoryFetcher,
  oldest: LocalMessage,
): Promise<LocalMessage[]> {
  const { chatId } = server.chat;
  const withSameTime: LocalMessage[] = [];
  while (true) {
    const completeSince = await findStartOfCompleteHistory(server, oldest.createdAt);
    const isComplete = completeSince !== undefined;
    const stored = isComplete
      ? await readLocalMessagePage(chatId, { beforeId: oldest.id, fromTime: completeSince })
      : [];
    if (stored.length > 0 || completeSince === 0) return [...stored, ...withSameTime];

    const isOnline = await isConnected();
    if (!isOnline) throw new Error('There is no network');
    // Add 1 ms to include messages with the same time as `oldest`. Each request fetches older
    // messages than the one before, so the loop ends.
    const page = await server.fetchBefore(completeSince ?? oldest.createdAt + 1);
    // While the database is not open, fetched pages are not stored, so return the page itself.
    if (!shouldUseDatabase(chatId)) return page.messages;
    // Messages with the same time are sorted by id, so some of them may come after `oldest`. Then
    // `stored` does not contain them, and the list may lack them.
    withSameTime.push(...page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt));
  }
}

/**
 * Finds the time range that contains `time`, and whose messages are all on this device. Returns the
 * start of this range, or undefined if messages at `time` may be missing. 0 is the start of the
 * chat.
 */
async function findStartOfCompleteHistory(
  server: ChatHistoryFetcher,
  time: number,
): Promise<number | undefined> {
  const completeRanges = await server.getFullyDownloadedHistoryRanges();
  return findDownloadedRangeAt(completeRanges, time)?.from;
}

/** Whether the device or the server has messages before the oldest shown message. */
export async function hasOlderMessages(
  chat: ChatController,
  oldest: LocalMessage,
): Promise<boolean> {
  const { server } = chat.history;
  const older = await readLocalMessagePage(chat.chatId, { beforeId: oldest.id, limit: 1 });
  if (older.length > 0) return true;
  if (!server) return false;
  const completeSince = await findStartOfCompleteHistory(server, oldest.createdAt);
  return completeSince !== 0;
}
