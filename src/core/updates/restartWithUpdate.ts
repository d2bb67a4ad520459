import { updateClient } from '@/platform/updates';
import { waitWithTimeout } from '../api/waitWithTimeout';
import { flushPendingWrites } from '../state';
import { databaseRestartHandlers } from './databaseRestartHandlers';

/**
 * Restarts the app with the newest downloaded bundle. Closes the database first, because Android
 * would keep unfinished transactions, which would lock the chats after the restart.
 */
export async function restartWithUpdate(client = updateClient): Promise<void> {
  try {
    await waitWithTimeout(Promise.resolve(databaseRestartHandlers.close?.()));
    flushPendingWrites();
    await client.reload();
  } catch (error) {
    databaseRestartHandlers.reopen?.();
    throw error;
  }
}
