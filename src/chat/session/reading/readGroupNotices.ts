import { waitWithTimeout } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getGroupByCid } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getDatabase, shouldUseDatabase } from '@/store';
import { readLocalMessagePage } from './localPages';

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
  let stopListening = (): void => undefined;
  // `KV_MIGRATION_COMPLETED` fires as soon as the database is ready, even if there are no messages
  // to migrate.
  const migrated = new Promise<void>((resolve) => {
    stopListening = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => resolve());
  });
  // `getDatabase` rejects if the database cannot be opened, for example because another browser tab
  // uses it. In that case, do not wait for `migrated`, which may never resolve.
  const ready = getDatabase().then(
    () => migrated,
    () => undefined,
  );
  await waitWithTimeout(ready, DATABASE_TIMEOUT_MS).finally(stopListening);
  return readLocalMessagePage(chatId);
}
