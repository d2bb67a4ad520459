import { updateClient } from '@/platform/updates';
import { waitWithTimeout } from '../api/waitWithTimeout';
import { flushPendingWrites } from '../state';
import { databaseRestartHandlers } from './databaseRestartHandlers';

/**
 * Restarts the app with the newest downloaded bundle. If that fails, rejects, and the app continues
 * with the current bundle. Closes the database before the restart, because Android would keep its
 * connections open, and an unfinished transaction would lock the chats. Also stores pending
 * changes, which would otherwise be lost.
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
