import { waitWithTimeout } from '@/core/api';
import { getGroupByCid } from '@/core/state';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '@/store';
import { readNewestMessages } from './localPages';
import { waitForDatabase } from './waitForDatabase';

const DATABASE_TIMEOUT_MS = 1000;

/**
 * Reads the newest messages of a group, including notices such as "X has joined", which the server
 * does not have. If the database is already open, returns an empty list, because `loadChat` then
 * shows the notices.
 *
 * Waits a short time for the database, because the list would jump if the notices appeared later.
 */
export async function readGroupNotices(chatId: string): Promise<LocalMessage[]> {
  if (!getGroupByCid(chatId) || shouldUseDatabase(chatId)) return [];
  await waitWithTimeout(waitForDatabase(), DATABASE_TIMEOUT_MS);
  return readNewestMessages(chatId);
}
