import { updateClient } from '@/platform/updates';
import { waitBriefly } from '../api/waitBriefly';
import { writeWaiting } from '../state';
import { beforeRestart } from './beforeRestart';

/**
 * Starts the app again with the newest bundle that it has. Nothing else would write what waits. And
 * Android ends nobody's connection: in the middle of a transaction it would keep the chats locked.
 */
export async function restartIntoUpdate(client = updateClient): Promise<void> {
  try {
    await waitBriefly(Promise.resolve(beforeRestart.close?.()));
    writeWaiting();
    await client.reload();
  } catch (error) {
    beforeRestart.reopen?.();
    throw error;
  }
}
