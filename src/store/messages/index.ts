export { MessageRepository } from './MessageRepository';
export { messageToRow, rowToMessage, rowToSyncMeta } from './rows';
export type * from './types';
