import { backUpUnsentMessages, deleteUnsentMessages } from '../sync/backUpUnsentMessages';
import { recreateDatabase } from './recreateDatabase';

interface ResetDatabaseOptions {
  /**
   * Whether to keep unsent messages, so that they are sent after the user's next sign-in. False if
   * the account is deleted.
   */
  keepsUnsent?: boolean;
  /**
   * The owner of the messages, used only if the app has no record of the owner. Pass this id after
   * a sign-out, because the default is the signed-in user.
   */
  userId?: string;
}

/**
 * Deletes all messages from this device. By default, first saves unsent messages for the user's
 * next sign-in. Resolves to false if the messages or the record of their owner still exist.
 */
export const resetDatabase_INTERNAL = ({
  keepsUnsent = true,
  userId,
}: ResetDatabaseOptions = {}): Promise<boolean> =>
  recreateDatabase(async (oldDatabase) => {
    if (keepsUnsent) return backUpUnsentMessages(oldDatabase, userId);
    await deleteUnsentMessages(oldDatabase, userId);
    return { kind: 'done' };
  });
