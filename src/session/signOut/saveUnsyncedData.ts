import { logger } from '@/core/diagnostics';
import { saveUnsentMemoriesForNextSignIn } from '@/roles';
import type { MessageRow } from '@/store/db/schema';
import { migrateFromKVStore, readMessagesNotYetCopiedToDatabase } from '@/store/migration';
import { saveUnsentMessages } from '@/store/sync/savedUnsentMessages';

/*
 * Saves what the server does not have yet until the user signs in again. No function here throws or
 * rejects: a failure must not block the sign-out, or nobody could sign in any more.
 */

/**
 * Saves the messages of early app versions that the server lacks. Copies these messages to the
 * database, from which the sign-out saves all unsynced messages.
 *
 * Returns the messages that could not be saved, usually because the storage is full. The caller must
 * then delete other data, and pass the messages to `retrySavingLegacyMessages`.
 */
export async function saveLegacyMessagesAndReturnUnsaved(
  userId: string | undefined,
): Promise<MessageRow[]> {
  try {
    await migrateFromKVStore();
    return [];
  } catch {
    // The messages could not be copied into the database. Save them directly from their old
    // storage.
    return userId ? saveUnmigratedMessages(userId) : [];
  }
}

/** Logs a failure without its message, which may contain parts of the user's messages. */
const logLegacyMessagesFailure = (error: unknown): void =>
  logger.error('旧版聊天记录保存失败:', (error as Error).name);

/**
 * Saves legacy messages until the user signs in again. The database may contain newer versions, which
 * the user has edited, so replaces no message that is saved already.
 */
const saveLegacyMessages = (userId: string, messages: MessageRow[]): Promise<void> =>
  saveUnsentMessages(userId, messages, { replacesSaved: false });

/**
 * Saves the legacy messages that may be missing in the database. Returns the messages that could not
 * be saved.
 */
async function saveUnmigratedMessages(userId: string): Promise<MessageRow[]> {
  let messages: MessageRow[] = [];
  try {
    messages = readMessagesNotYetCopiedToDatabase();
    await saveLegacyMessages(userId, messages);
    return [];
  } catch (error) {
    logLegacyMessagesFailure(error);
    return messages;
  }
}

/** Tries again to save messages. If this fails, too, logs the failure, and the messages are lost. */
export async function retrySavingLegacyMessages(
  userId: string,
  messages: MessageRow[],
): Promise<void> {
  try {
    await saveLegacyMessages(userId, messages);
  } catch (error) {
    logLegacyMessagesFailure(error);
  }
}

/** Saves the roles' memories that are not uploaded yet. */
export function saveUnsyncedMemories(userId: string): void {
  try {
    saveUnsentMemoriesForNextSignIn(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
}
