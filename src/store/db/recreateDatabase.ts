import type { Database } from '@/platform/database';
import { takeOverChatsLock } from './chatsLock';
import { replaceDatabaseFile } from './connection';
import {
  closeConnection,
  deleteDatabaseFiles,
  connectToDatabaseWithoutCheck,
} from './databaseFile';
import { clearDatabaseOwner } from './databaseOwner';

/** Whether the data was saved before the old database file is deleted. */
export type DataRescueResult =
  /** The data is saved. */
  | { kind: 'done' }
  /**
   * The data could not be saved yet, usually because the disk was full. Call `retry` after the
   * deletion, which frees space. `retry` never rejects: if it fails, the data is lost, and the user
   * sees an error.
   */
  | { kind: 'retryAfterDeletion'; retry: () => Promise<void> };

/**
 * A function that saves the user's data before the old database is deleted. `oldDatabase` is null
 * if the database cannot be opened.
 */
type DataRescuer = (oldDatabase: Database | null) => Promise<DataRescueResult>;

/**
 * Replaces the database with an empty database, after `rescueData` has saved the user's data.
 * Resolves to false if the old data still exist, for example because `rescueData` has rejected.
 */
export async function recreateDatabase(rescueData?: DataRescuer): Promise<boolean> {
  const isEmpty = await replaceDatabaseFile((oldConnection) =>
    rescueDataAndDeleteDatabase(oldConnection, rescueData),
  );
  // If the old messages could not be deleted, keep the record of the user to whom they belong.
  if (isEmpty) await clearDatabaseOwner();
  return isEmpty;
}

/** Saves the data of the old file, closes all connections to the file, and deletes it. */
async function rescueDataAndDeleteDatabase(
  oldConnection: Promise<Database | null>,
  rescueData: DataRescuer | undefined,
): Promise<void> {
  await takeOverChatsLock();
  const connectedDatabase = await oldConnection;
  const oldDatabase =
    connectedDatabase ?? (rescueData ? await connectToDatabaseWithoutCheck() : null);
  const rescue = await rescueData?.(oldDatabase);
  if (oldDatabase) await closeConnection(oldDatabase);
  await deleteDatabaseFiles();
  if (rescue?.kind === 'retryAfterDeletion') await rescue.retry();
}
