import { updateClient } from '@/platform/updates';
import { waitWithTimeout } from '../api/waitWithTimeout';
import { flushPendingWrites } from '../state';
import { restartHandlers } from './restartHandlers';

/**
 * Restarts the app with the newest downloaded bundle. Rejects if that fails; the app then continues
 * with the current bundle. First closes the database, because Android keeps connections open during
 * such a restart, and an unfinished transaction would lock the chats. Also stores pending changes,
 * which would be lost.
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
