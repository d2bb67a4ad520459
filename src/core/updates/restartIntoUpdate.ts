import { updateClient } from '@/platform/updates';
import { writeWaiting } from '../state';

/** Starts the app again with the newest bundle that it has. Nothing else would write what waits. */
export function restartIntoUpdate(client = updateClient): Promise<void> {
  writeWaiting();
  return client.reload();
}
