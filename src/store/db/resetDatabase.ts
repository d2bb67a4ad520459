import { backUpUnsentMessages, deleteUnsentMessages } from '../sync/backUpUnsentMessages';
import { recreateDatabase } from './recreateDatabase';

interface ResetDatabaseOptions {
  /**
   * Whether to keep unsent messages, so that they are sent after the user's next sign-in. False if
   * the account is deleted.
   */
  keepsUnsent?: boolean;
  /**
   * The user whose unsent messages are kept or deleted. Pass this id after a sign-out, because the
   * default is the signed-in user. If messages are kept, the stored id of the database's owner
   * takes precedence.
   */
  userId?: string;
}

/**
 * Deletes all messages in the database. By default, first saves unsent messages for the user's
 * next sign-in. Resolves to false if the messages or the stored user id of their owner still exist.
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
