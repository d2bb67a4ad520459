import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { isDatabaseInitialized } from './connection';

/** Whether a chat lives in the database now. Otherwise its old key-value copy is read. */
export const shouldUseDatabase = (chatId: string): boolean =>
  chatId !== OFFICIAL_ASSISTANT_ID && isDatabaseInitialized();
