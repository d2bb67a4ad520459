import { appUpdater } from '@/platform/updates';
import { waitWithTimeout } from '../api/waitWithTimeout';
import { flushPendingWrites } from '../state';
import { databaseCloseAndReopenHandlers } from './databaseCloseAndReopenHandlers';

/**
 * Restarts the app with the newest downloaded bundle. Closes the database first, because Android
 * would keep unfinished transactions, which would lock the chats after the restart.
 */
export async function restartWithUpdate(client = appUpdater): Promise<void> {
  try {
    await waitWithTimeout(Promise.resolve(databaseCloseAndReopenHandlers.close?.()));
    flushPendingWrites();
    await client.reload();
  } catch (error) {
    databaseCloseAndReopenHandlers.reopen?.();
    throw error;
  }
}
