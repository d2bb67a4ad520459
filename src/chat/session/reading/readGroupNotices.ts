import { waitWithTimeout } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getGroupByCid } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getDatabase, shouldUseDatabase } from '@/store';
import { readLocalMessagePage } from './localPages';

const DATABASE_TIMEOUT_MS = 1000;

/**
 * Returns the newest messages on this device if a group was opened before the database was ready.
 * They contain the group's notices, such as "X has joined", which the server does not have.
 *
 * Waits a short time for the database, so that the notices appear together with the messages from
 * the server. If they appeared later, the list would jump.
 */
export async function readGroupNotices(chatId: string): Promise<LocalMessage[]> {
  if (!getGroupByCid(chatId) || shouldUseDatabase(chatId)) return [];
  let stopListening = (): void => undefined;
  // Resolves when the database is ready. The app emits this event at each start, even if there are
  // no messages to migrate.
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
