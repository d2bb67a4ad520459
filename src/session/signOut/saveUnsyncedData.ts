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

function readUncopiedLegacyMessages(): MessageRow[] {
  try {
    return readMessagesNotYetCopiedToDatabase();
  } catch (error) {
    logger.error('旧版聊天记录保存失败:', (error as Error).name);
    return [];
  }
}

/**
 * Copies the messages of early app versions into the database, whose unsent messages
 * `resetDatabase_INTERNAL` saves. If that fails, saves them separately, and resolves to a function
 * that saves them again: a full disk may have space after other data is deleted.
 */
export async function saveLegacyMessages(
  userId: string | undefined,
): Promise<(() => Promise<void>) | undefined> {
  try {
    await migrateFromKVStore();
    return undefined;
  } catch {
    // `migrateFromKVStore` has already logged the error.
  }
  const messages = readUncopiedLegacyMessages();
  const save = async () => {
    try {
      // If a message is already saved, keep the saved version, which may contain later changes.
      if (userId) await saveUnsentMessages(userId, messages, { replacesSaved: false });
    } catch (error) {
      logger.error('旧版聊天记录保存失败:', (error as Error).name);
    }
  };
  await save();
  return save;
}

export function saveUnsyncedMemories(userId: string): void {
  try {
    saveUnsentMemoriesForNextSignIn(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
}
