import { forgetUnsentMessages, saveUnsentMessages } from '../sync/unsentMessages';
import { remakeDatabase } from './connection';

/**
 * Deletes all messages of this device. Those that the server lacks come back with their user,
 * unless they are to be forgotten with the account.
 */
export const resetDatabase_INTERNAL = ({ keepsUnsent = true } = {}): Promise<void> =>
  remakeDatabase(keepsUnsent ? saveUnsentMessages : forgetUnsentMessages);
