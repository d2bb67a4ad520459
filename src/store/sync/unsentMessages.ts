import { tryParse } from '@/core/app';
import { logger, reportError } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { SyncStorage } from '@/core/state';
import type { Database } from '@/platform/database';
import { durableStore } from '@/platform/durable-storage';
import { toast } from '@/platform/toast';
import { getDatabase } from '../db/connection';
import { readOwner, writeOwner } from '../db/owner';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { additions } from '../messages/upserts';
import { OfflineQueue } from './offlineQueue';
import { restoreQueue } from './queueAfterCrash';
import { isWhole, readUnsent } from './readUnsent';
import { storeWaiting } from './writeMessages';

/*
 * The message database is deleted at a sign-out, and when it is damaged. What the server does not
 * have by then waits in a durable place until its user is back.
 */

const keyOf = (userId: string): string => `unsent_messages:${userId}`;

/** Called when the database begins to serve a user. */
export async function noteOwner(): Promise<void> {
  const userId = getUserId();
  if (userId) await writeOwner(userId);
}

const parse = (text: string | null): MessageRow[] => {
  const rows = tryParse(text ?? '[]');
  return Array.isArray(rows) ? rows.filter(isWhole) : [];
};

/** Earlier versions kept them in the key-value store. */
const readWaiting = async (userId: string): Promise<MessageRow[]> => [
  ...parse(await durableStore.get(keyOf(userId))),
  ...parse(SyncStorage.getItem(keyOf(userId))),
];

async function forgetWaiting(userId: string): Promise<void> {
  await durableStore.remove(keyOf(userId));
  SyncStorage.removeItem(keyOf(userId));
}

/** Puts messages by for their user. Of two with one id, the one that came last counts. */
export async function keepUnsent(userId: string, rows: MessageRow[]): Promise<void> {
  if (rows.length === 0) return;
  const waiting = await readWaiting(userId);
  await durableStore.set(keyOf(userId), JSON.stringify([...rows, ...waiting]));
}

/**
 * Takes out of the database what only this device has, for its owner, or else for the given user.
 * On a full disk that finds room only when the database is gone, and the answer does it then.
 */
export async function saveUnsentMessages(
  database: Database | null,
  userId = getUserId(),
): Promise<(() => Promise<void>) | void> {
  const ownerId = (await readOwner()) ?? userId;
  if (!ownerId) return undefined;
  const { rows, lostCount } = database ? await readUnsent(database) : { rows: [] };
  if (lostCount !== 0) {
    OfflineQueue.markOnlyCopies(ownerId);
    tellLoss(lostCount);
  }
  try {
    await keepUnsent(ownerId, rows);
    return undefined;
  } catch (error) {
    logger.warning('[DB] Unsent messages find no room yet:', error);
    return () => keepUnsent(ownerId, rows).catch(() => tellLoss(rows.length));
  }
}

function tellLoss(count?: number): void {
  const words = count
    ? i18n.t('{{count}} 条未发送的消息已损坏，无法恢复', { count })
    : i18n.t('聊天记录已损坏，未发送的消息可能丢失');
  toast.error(words, { id: 'lost-messages', duration: 10_000 });
}

/** For an account that is deleted itself: nobody will come back for its messages. */
export async function forgetUnsentMessages(userId = getUserId()): Promise<void> {
  const ownerId = (await readOwner()) ?? userId;
  if (!ownerId) return;
  await forgetWaiting(ownerId);
  OfflineQueue.remove(OfflineQueue.getOwn(ownerId));
}

/** Puts the user's messages into the database that it lacks. It never rejects. */
export async function restoreUnsentMessages(): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  try {
    await restoreQueue();
    const rows = await readWaiting(userId);
    if (rows.length) {
      await addMissing(userId, rows.map(complete));
      await forgetWaiting(userId);
    }
    await storeWaiting();
  } catch (error) {
    if (error instanceof AbortedError) return;
    reportError(error, { module: 'SyncService', operation: 'restoreUnsentMessages' });
  }
}

/** A row of an earlier version lacks the columns that were added since. */
const complete = (row: MessageRow): MessageRow => ({
  ...(Object.fromEntries(MESSAGE_COLUMNS.map((column) => [column, null])) as object),
  ...row,
});

/** What the database has already may be newer. */
async function addMissing(userId: string, rows: MessageRow[]): Promise<void> {
  const database = await getDatabase();
  await database.transaction(async (connection) => {
    if (userId !== getUserId()) throw new AbortedError();
    for (const { text, params } of additions(rows)) await connection.run(text, params);
  });
}
