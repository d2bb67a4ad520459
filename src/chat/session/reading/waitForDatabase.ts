import { waitWithTimeout } from '@/core/api';
import { onMessageDatabaseReady } from '@/core/events';
import { getDatabase, isDatabaseInitialized } from '@/store';

/** The max time from opening the database until its messages can be read, in milliseconds. */
const PREPARATION_TIMEOUT_MS = 10_000;

/**
 * Waits until messages can be read from the database. Resolves to false if this is impossible, for
 * example because another browser tab uses the database, or because the disk is full.
 */
export async function waitForDatabase(): Promise<boolean> {
  if (isDatabaseInitialized()) return true;
  let stopListening = (): void => undefined;
  const ready = new Promise<boolean>((resolve) => {
    stopListening = onMessageDatabaseReady(() => resolve(true));
  });
  try {
    await getDatabase();
    const isReady = await waitWithTimeout(ready, PREPARATION_TIMEOUT_MS);
    return isReady ?? false;
  } catch {
    return false;
  } finally {
    stopListening();
  }
}
