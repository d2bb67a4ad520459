import type { Database } from '@/platform/database';
import { takeOverChatsLock } from './chatsLock';
import { replaceDatabaseFile } from './connection';
import {
  closeConnection,
  deleteDatabaseFiles,
  connectToDatabaseWithoutCheck,
} from './databaseFile';
import { clearDatabaseOwner } from './databaseOwner';

/** What `recreateDatabase` must do after it has deleted the old file. */
export type DataRescueResult =
  /** Nothing, because the data is saved. */
  | { kind: 'done' }
  /**
   * Call `retry`, because the data could not be saved yet. Usually, the disk was full, and deleting
   * the file has freed space. `retry` never rejects: if it fails, the data is lost, and the user
   * sees an error.
   */
  | { kind: 'retryAfterDeletion'; retry: () => Promise<void> };

/**
 * Saves data from the old database before its deletion. `oldDatabase` is null if the file is too
 * damaged to open.
 */
type DataRescuer = (oldDatabase: Database | null) => Promise<DataRescueResult>;

/**
 * Deletes the database file, and opens an empty database without tables. Resolves to true if the
 * database is empty afterwards. Keeps the old file if `rescueData` rejects.
 */
export async function recreateDatabase(rescueData?: DataRescuer): Promise<boolean> {
  const isEmpty = await replaceDatabaseFile((oldConnection) =>
    rescueDataAndDeleteDatabase(oldConnection, rescueData),
  );
  // Keep the record of the owner if the old messages could not be deleted.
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
