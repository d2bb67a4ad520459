import { forgetUnsentMessages, saveUnsentMessages } from '../sync/unsentMessages';
import { remakeDatabase } from './connection';

interface ResetOptions {
  /** False when the messages are to be forgotten with their account. */
  keepsUnsent?: boolean;
  /** Whose messages they are, if the database does not say and the user is signed out by now. */
  userId?: string;
}

/**
 * Deletes all messages of this device. Those that the server lacks come back with their user. The
 * answer says whether it could be done.
 */
export const resetDatabase_INTERNAL = ({
  keepsUnsent = true,
  userId,
}: ResetOptions = {}): Promise<boolean> =>
  remakeDatabase((old) =>
    keepsUnsent ? saveUnsentMessages(old, userId) : forgetUnsentMessages(userId),
  );
