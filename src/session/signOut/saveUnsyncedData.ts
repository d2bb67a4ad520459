import { logger } from '@/core/diagnostics';
import { saveUnsentMemoriesForNextSignIn } from '@/roles';
import type { MessageRow } from '@/store/db/schema';
import { migrateFromKVStore, readMessagesNotYetCopiedToDatabase } from '@/store/migration';
import { saveUnsentMessages } from '@/store/sync/savedUnsentMessages';

/*
 * Saves what the server does not have yet until the user signs in again. No function here throws or
 * rejects: a failure must not block the sign-out, or nobody could sign in any more. Failures are
 * logged without their message, which may contain parts of the user's data.
 */

/**
 * Copies the messages of early app versions into the database. Call this before
 * `resetDatabase_INTERNAL`, which saves the database's unsent messages before it deletes the
 * database.
 *
 * Resolves to the readable messages that could not be copied. Save them with `saveLegacyMessages`.
 */
export async function copyLegacyMessagesToDatabase(): Promise<MessageRow[]> {
  try {
    await migrateFromKVStore();
    return [];
  } catch {
    // `migrateFromKVStore` has already logged the error.
    return tryReadingLegacyMessages();
  }
}

function tryReadingLegacyMessages(): MessageRow[] {
  try {
    return readMessagesNotYetCopiedToDatabase();
  } catch (error) {
    logger.error('旧版聊天记录保存失败:', (error as Error).name);
    return [];
  }
}

/**
 * Saves messages of early app versions for the user's next sign-in. If a message is already saved,
 * keeps the saved version, which may contain later changes by the user.
 */
export async function saveLegacyMessages(userId: string, messages: MessageRow[]): Promise<void> {
  try {
    await saveUnsentMessages(userId, messages, { replacesSaved: false });
  } catch (error) {
    logger.error('旧版聊天记录保存失败:', (error as Error).name);
  }
}

export function saveUnsyncedMemories(userId: string): void {
  try {
    saveUnsentMemoriesForNextSignIn(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
}
