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
 * Copies the messages that early app versions have stored to the database, because a sign-out saves
 * unsent messages only from there. Returns the messages that could not be saved, so that the caller
 * can delete other data and try again with `retrySavingLegacyMessages`.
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
 * Saves messages that early app versions have stored, so that the user gets them back at the next
 * sign-in. Does not replace a message that is already saved, because the saved message may contain
 * later changes by the user.
 */
const saveLegacyMessages = (userId: string, messages: MessageRow[]): Promise<void> =>
  saveUnsentMessages(userId, messages, { replacesSaved: false });

/**
 * Early app versions stored messages outside of the database, and copying these messages to the
 * database has failed. Saves the messages for the user's next sign-in, and returns those that could
 * not be saved.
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
