import type { TransactionalDatabase } from '@/platform/database';
import { takeOverChatDatabaseLock } from './chatDatabaseLock';
import { replaceDatabaseFile } from './connection';
import { closeConnection, deleteDatabaseFiles, connectToUncheckedDatabase } from './databaseFile';
import { clearDatabaseOwnerId } from './databaseOwner';

/** Whether the data was saved before the old database file is deleted. */
export type DataBackupResult =
  /** The data is saved. */
  | { kind: 'done' }
  /**
   * The data could not be saved yet, usually because the disk is full. Deleting the old database
   * frees space, so call `retry` after the deletion. `retry` never rejects. If it fails, the data
   * is lost, and the user sees an error.
   */
  | { kind: 'retryAfterDeletion'; retry: () => Promise<void> };

/**
 * A function that saves the user's data before the old database is deleted. `oldDatabase` is null
 * if the database cannot be opened.
 */
type DataBackupFunction = (oldDatabase: TransactionalDatabase | null) => Promise<DataBackupResult>;

/**
 * Replaces the database with an empty database, after `backUpData` has saved the user's data.
 * Resolves to false if the old data still exist, for example because `backUpData` has rejected.
 */
export async function recreateDatabase(backUpData?: DataBackupFunction): Promise<boolean> {
  const isEmpty = await replaceDatabaseFile((oldConnection) =>
    backUpAndDeleteDatabase(oldConnection, backUpData),
  );
  // Keep the record of the messages' owner if the messages could not be deleted. Otherwise, the
  // next user could see the messages.
  if (isEmpty) await clearDatabaseOwnerId();
  return isEmpty;
}

/** Saves the data of the old file, closes all connections to the file, and deletes it. */
async function backUpAndDeleteDatabase(
  oldConnection: Promise<TransactionalDatabase | null>,
  backUpData: DataBackupFunction | undefined,
): Promise<void> {
  await takeOverChatDatabaseLock();
  const connectedDatabase = await oldConnection;
  const oldDatabase = connectedDatabase ?? (backUpData ? await connectToUncheckedDatabase() : null);
  let rescue: DataBackupResult | undefined;
  try {
    rescue = await backUpData?.(oldDatabase);
  } finally {
    if (oldDatabase) await closeConnection(oldDatabase);
  }
  await deleteDatabaseFiles();
  if (rescue?.kind === 'retryAfterDeletion') await rescue.retry();
}
