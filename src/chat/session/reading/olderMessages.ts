import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findDownloadedRangeAt, shouldUseDatabase, type MessageTimeRange } from '@/store';
import type { ChatHistoryFetcher } from '@/store/sync';
import { hasMessagesBefore, readMessagesBefore } from './localPages';

/**
 * Returns a page of messages before `oldest`. The page can contain messages that the list already
 * shows. Rejects if the server cannot be reached and this device has no older messages.
 *
 * `server` is undefined if the chat has no conversation on the server. All messages are then on
 * this device.
 */
export async function loadOlderMessagePage(
  chatId: string,
  server: ChatHistoryFetcher | undefined,
  oldest: LocalMessage,
): Promise<LocalMessage[]> {
  if (!server) return readMessagesBefore(chatId, oldest);
  try {
    return await readOrFetchOlderMessages(server, oldest);
  } catch (error) {
    // Messages may be missing between this page and the shown messages. `fetchMissingMessages` adds
    // them to the list as soon as the server responds again.
    const incompletePage = await readMessagesBefore(chatId, oldest);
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
  const downloaded = await findDownloadedRange(server, oldest);
  const stored = downloaded ? await readMessagesBefore(chatId, oldest, downloaded.from) : [];
  if (stored.length > 0 || includesStartOfChat(downloaded)) return stored;

  const isOnline = await isConnected();
  if (!isOnline) throw new Error('There is no network');
  // Without a downloaded range, add 1 ms to include messages with the same time as `oldest`.
  const page = await server.fetchBefore(downloaded?.from ?? oldest.createdAt + 1);
  // While the database is not open, fetched pages are not stored, so return the page itself.
  if (!shouldUseDatabase(chatId)) return page.messages;

  // Read again, because the database now contains the page. If all messages of the page were
  // deleted on this device, this call fetches earlier pages, at most until the start of the chat.
  const older = await readOrFetchOlderMessages(server, oldest);
  // Add the messages with the same time as `oldest`. The database sorts them by id, so `older`
  // lacks messages that come after `oldest` in this order.
  const withSameTime = page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  return [...older, ...withSameTime];
}

/** Whether the device or the server has messages before the oldest shown message. */
export async function hasOlderMessages(
  chatId: string,
  server: ChatHistoryFetcher | undefined,
  oldest: LocalMessage,
): Promise<boolean> {
  const areOnDevice = await hasMessagesBefore(chatId, oldest);
  if (areOnDevice || !server) return areOnDevice;
  const downloaded = await findDownloadedRange(server, oldest);
  return !includesStartOfChat(downloaded);
}

/**
 * Finds the time range that contains `message`, and whose messages are all on this device. Resolves
 * to undefined if messages around `message` may be missing.
 */
async function findDownloadedRange(
  server: ChatHistoryFetcher,
  message: LocalMessage,
): Promise<MessageTimeRange | undefined> {
  const ranges = await server.getCompleteRanges();
  return findDownloadedRangeAt(ranges, message.createdAt);
}

const includesStartOfChat = (range?: MessageTimeRange): boolean => range?.from === 0;
