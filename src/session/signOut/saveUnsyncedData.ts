import { logger } from '@/core/diagnostics';
import { storeUnsentMemories } from '@/roles';
import { migrateFromKVStore, readUnmigratedRows } from '@/store/migration';
import { saveUnsentMessages } from '@/store/sync/savedUnsentMessages';
import { saveMomentsAtSessionEnd, type LocalMomentsBackup } from '../backup/localMomentsBackup';

/*
 * Saves what the server does not have yet until the user signs in again. No function here throws or
 * rejects: a failure must not block the sign-out, or nobody could sign in any more.
 */

/**
 * Saves the unsynced messages of early app versions. Copies them into the database, whose unsynced
 * messages are saved when it is deleted. If the copying fails, saves them directly from their old
 * storage.
 */
export async function saveLegacyMessages(userId: string | undefined): Promise<void> {
  try {
    await migrateFromKVStore();
  } catch {
    // The error is already logged.
    if (userId) await saveUnmigratedMessages(userId);
  }
}

async function saveUnmigratedMessages(userId: string): Promise<void> {
  try {
    await saveUnsentMessages(userId, readUnmigratedRows());
  } catch {
    // Give up. The messages are lost.
  }
}

/**
 * Saves unsynced memories and moments. Returns the moments if they could not be stored, usually
 * because the storage is full. Then call `retrySavingMoments` when the session's data is deleted.
 */
export function saveMemoriesAndMoments(userId: string): LocalMomentsBackup | undefined {
  try {
    storeUnsentMemories(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
  return saveMomentsAtSessionEnd();
}
