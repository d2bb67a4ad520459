import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isDatabaseInitialized } from './connection';

/**
 * Whether the chat's messages are in the database. False until the database is ready, and always
 * for the official assistant, whose messages are in the key-value store.
 */
export const shouldUseDatabase = (chatId: string): boolean =>
  chatId !== OFFICIAL_ASSISTANT_ID && isDatabaseInitialized();
