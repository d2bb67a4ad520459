export { applyMessageChange, buildMessageFieldChange, type MessageChange } from './messageChange';
export { MessageRepository, type MessageOperations } from './MessageRepository';
export { messageToRow, rowToMessage, rowToSyncMeta } from './rows';
export { findDownloadedRangeAt, type MessageTimeRange } from './timeRanges';
export type * from './types';
