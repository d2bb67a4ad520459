import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findDownloadedRangeAt, shouldUseDatabase, type MessageTimeRange } from '@/store';
import type { ChatHistoryFetcher } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { readLocalMessagePage } from './localPages';

/**
 * Returns a page of messages before `oldest`. The page can contain messages that the list already
 * shows. Rejects if the server cannot be reached and this device has no older messages.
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
 * them, and rejects if this fails. An empty result means that the chat has no older messages.
 */
async function readOrFetchOlderMessages(
  server: ChatHistoryFetcher,
  oldest: LocalMessage,
): Promise<LocalMessage[]> {
  const { chatId } = server.chat;
  const fetchedWithSameTime: LocalMessage[] = [];
  while (true) {
    const downloaded = await findDownloadedRange(server, oldest);
    if (downloaded) {
      const stored = await readLocalMessagePage(chatId, {
        beforeId: oldest.id,
        fromTime: downloaded.from,
      });
      const isPageFound = stored.length > 0 || beginsWithFirstMessage(downloaded);
      if (isPageFound) return [...stored, ...fetchedWithSameTime];
    }

    const isOnline = await isConnected();
    if (!isOnline) throw new Error('There is no network');
    // Without a downloaded range, add 1 ms to include messages with the same time as `oldest`. Each
    // request extends the downloaded range to older messages, so the loop ends.
    const page = await server.fetchBefore(downloaded?.from ?? oldest.createdAt + 1);
    // While the database is not open, fetched pages are not stored, so return the page itself.
    if (!shouldUseDatabase(chatId)) return page.messages;
    // Add the messages with the same time as `oldest` to the result. The database sorts them by id,
    // so some may come after `oldest`, and the next read would miss them.
    fetchedWithSameTime.push(
      ...page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt),
    );
  }
}

/**
 * Finds the time range that contains `message`, and whose messages are all on this device. Resolves
 * to undefined if messages around `message` may be missing.
 */
async function findDownloadedRange(
  server: ChatHistoryFetcher,
  message: LocalMessage,
): Promise<MessageTimeRange | undefined> {
  const ranges = await server.getFullyDownloadedHistoryRanges();
  return findDownloadedRangeAt(ranges, message.createdAt);
}

/** A range that reaches back to the beginning of the chat starts at 0. */
const beginsWithFirstMessage = ({ from }: MessageTimeRange): boolean => from === 0;

/** Whether the device or the server has messages before the oldest shown message. */
export async function hasOlderMessages(
  chat: ChatController,
  oldest: LocalMessage,
): Promise<boolean> {
  const { server } = chat.history;
  const older = await readLocalMessagePage(chat.chatId, { beforeId: oldest.id, limit: 1 });
  if (older.length > 0) return true;
  if (!server) return false;
  const downloaded = await findDownloadedRange(server, oldest);
  return !downloaded || !beginsWithFirstMessage(downloaded);
}
