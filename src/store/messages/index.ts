export { applyChange, changeFields, type MessageChange } from './messageChange';
export { MessageRepository, type Messages } from './MessageRepository';
export { messageToRow, rowToMessage, rowToSyncMeta } from './rows';
export type * from './types';
export { findStretch, type Stretch } from './completeRanges';
