import { logger } from '@/core/diagnostics';
import { saveUnsentMemoriesForNextSignIn } from '@/roles';
import { migrateFromKVStore, readMessagesNotYetCopiedToDatabase } from '@/store/migration';
import { saveUnsentMessages } from '@/store/sync/savedUnsentMessages';
import { saveMomentsAtSessionEnd, type LocalMomentsBackup } from '../backup/localMomentsBackup';

/*
 * Saves what the server does not have yet until the user signs in again. No function here throws or
 * rejects: a failure must not block the sign-out, or nobody could sign in any more.
 */

/**
 * Saves the messages of early app versions that the server lacks. Copies these messages to the
 * database, from which the sign-out saves all unsynced messages.
 */
export async function saveLegacyMessages(userId: string | undefined): Promise<void> {
  try {
    await migrateFromKVStore();
  } catch {
    // The messages could not be copied into the database. Save them directly from their old
    // storage.
    if (userId) await saveUnmigratedMessages(userId);
  }
}

async function saveUnmigratedMessages(userId: string): Promise<void> {
  try {
    await saveUnsentMessages(userId, readMessagesNotYetCopiedToDatabase());
  } catch {
    // Both ways to save the messages have failed, so the messages are lost.
  }
}

/**
 * Saves unsynced memories and moments for the next sign-in. Returns the moments if the storage is
 * full. The caller must then delete other data, and pass the moments to `retrySavingMoments`.
 */
export function saveDataAndReturnUnsavedMoments(userId: string): LocalMomentsBackup | undefined {
  try {
    saveUnsentMemoriesForNextSignIn(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
  return saveMomentsAtSessionEnd();
}
