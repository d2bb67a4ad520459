import { logger, reportError } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { Database } from '@/platform/database';
import { getDatabase } from '../db/connection';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { keepAfterClear } from '../messages/keepAfterClear';
import { messageToRow } from '../messages/rows';
import { additions } from '../messages/upserts';
import { OfflineQueue, type OfflineQueueItem, type QueuedSend } from './offlineQueue';

/*
 * The message database is deleted at a sign-out, and when it is damaged. What the server does not
 * have by then waits in the key-value store until its user is back.
 */

const keyOf = (userId: string): string => `unsent_messages:${userId}`;

const readUnsent = (userId: string): MessageRow[] => readStoredJson(keyOf(userId), []);

/** A sign-out has forgotten the user's id by the time it deletes the messages. */
let ownerId = getUserId();

/** Called when the database begins to serve a user. */
export function noteOwner(): void {
  ownerId = getUserId();
}

/** Takes out of the database what only this device has. */
export async function saveUnsentMessages(database: Database): Promise<void> {
  const userId = getUserId() ?? ownerId;
  if (!userId) return;
  const rows = await database
    .all<MessageRow>(
      `SELECT ${MESSAGE_COLUMNS.join(', ')} FROM messages
        WHERE sync_status IN ('local', 'pending', 'failed')`,
    )
    .catch((error: unknown) => {
      logger.warning('[DB] Unsent messages cannot be read:', error);
      OfflineQueue.markOnlyCopies(userId);
      return [];
    });
  if (!rows.length) return;
  SyncStorage.setItem(keyOf(userId), JSON.stringify([...readUnsent(userId), ...rows]));
}

/** For an account that is deleted itself: nobody will come back for its messages. */
export async function forgetUnsentMessages(): Promise<void> {
  const userId = getUserId() ?? ownerId;
  if (!userId) return;
  SyncStorage.removeItem(keyOf(userId));
  OfflineQueue.remove(OfflineQueue.getOwn(userId));
}

/** Puts the user's messages into the database that it lacks. It never rejects. */
export async function restoreUnsentMessages(): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  try {
    const rows = readUnsent(userId);
    if (rows.length) {
      await addMissing(userId, rows);
      SyncStorage.removeItem(keyOf(userId));
    }
    await restoreQueued(userId);
  } catch (error) {
    reportError(error, { module: 'SyncService', operation: 'restoreUnsentMessages' });
  }
}

/** Of some messages the offline queue has the only copy, because the database did not take them. */
async function restoreQueued(userId: string): Promise<void> {
  const items = OfflineQueue.getOwn(userId).filter(isOnlyCopy);
  if (!items.length) return;
  const database = await getDatabase();
  for (const chatId of new Set(items.map((item) => item.chatId))) {
    const queued = items.filter((item) => item.chatId === chatId);
    const rows = queued.map(({ payload: { message } }) =>
      messageToRow(
        chatId,
        message.syncStatus === 'failed' ? { ...message, syncStatus: 'pending' } : message,
      ),
    );
    await addMissing(userId, await keepAfterClear(database, chatId, rows));
    OfflineQueue.remove(queued);
  }
}

const isOnlyCopy = (item: OfflineQueueItem): item is QueuedSend =>
  item.type === 'send' && item.isOnlyCopy === true;

/** What the database has already may be newer. */
async function addMissing(userId: string, rows: MessageRow[]): Promise<void> {
  const database = await getDatabase();
  await database.transaction(async (connection) => {
    if (userId !== getUserId()) throw new Error('The session has ended');
    for (const { text, params } of additions(rows)) await connection.run(text, params);
  });
}
