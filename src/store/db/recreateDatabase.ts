import type { TransactionalDatabase } from '@/platform/database';
import { takeOverLockToDeleteDatabase } from './chatDatabaseLock';
import { replaceDatabaseFile } from './connection';
import { closeConnection, connectToDamagedDatabase, deleteDatabaseFiles } from './databaseFile';
import { clearDatabaseOwnerId } from './databaseOwner';
import { waitForSeparateConnections } from './separateConnection';

/** The result of saving the user's data before the old database file is deleted. */
export type DataBackupResult =
  /** The data is saved, or there is nothing to save. */
  | { kind: 'done' }
  /**
   * The data could not be saved, usually because the disk is full. `retry` is called after the
   * deletion of the old database, which frees space. Until then, the data is only in memory.
   * `retry` never rejects.
   */
  | { kind: 'retryAfterDeletion'; retry: () => Promise<void> };

/**
 * Saves the user's data. `oldDatabase` is null if the database cannot be opened. Neither this
 * function nor the `retry` function in its result may call `getDatabase`, which would wait forever.
 */
type DataBackupFunction = (oldDatabase: TransactionalDatabase | null) => Promise<DataBackupResult>;

/**
 * Replaces the database with an empty one. Resolves to false if the old messages or the stored id
 * of their owner still exist, for example because `backUpData` has rejected. Rejects if the new
 * database cannot be opened.
 */
export async function recreateDatabase(backUpData: DataBackupFunction): Promise<boolean> {
  const isEmpty = await replaceDatabaseFile((oldConnection) =>
    backUpAndDeleteDatabase(oldConnection, backUpData),
  );
  // If the messages could not be deleted, keep the record of their owner. Otherwise, the next user
  // could see the messages.
  if (!isEmpty) return false;
  return clearDatabaseOwnerId();
}

/** Saves the data of the old file, closes all connections to the file, and deletes it. */
async function backUpAndDeleteDatabase(
  oldConnection: Promise<TransactionalDatabase | null>,
  backUpData: DataBackupFunction,
): Promise<void> {
  await takeOverLockToDeleteDatabase();
  const oldDatabase = (await oldConnection) ?? (await connectToDamagedDatabase());
  let backup: DataBackupResult;
  try {
    backup = await backUpData(oldDatabase);
  } finally {
    if (oldDatabase) await closeConnection(oldDatabase);
  }
  await waitForSeparateConnections();
  try {
    await deleteDatabaseFiles();
  } finally {
    if (backup.kind === 'retryAfterDeletion') await backup.retry();
  }
}
