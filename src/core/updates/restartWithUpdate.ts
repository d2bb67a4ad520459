import { updateClient } from '@/platform/updates';
import { waitWithTimeout } from '../api/waitWithTimeout';
import { flushPendingWrites } from '../state';
import { restartHandlers } from './restartHandlers';

/**
 * Restarts the app with the newest downloaded bundle. First closes the database, because Android
 * keeps its connections open during such a restart: an unfinished transaction would lock the chats.
 * Also stores the pending changes, which the restart would lose.
 */
export async function restartWithUpdate(client = updateClient): Promise<void> {
  try {
    await waitWithTimeout(Promise.resolve(restartHandlers.close?.()));
    flushPendingWrites();
    await client.reload();
  } catch (error) {
    restartHandlers.reopen?.();
    throw error;
  }
}
