export type * from './serverTypes';
export * from './chatMessagesApi';
export {
  batchConvertToBackendMessages,
  canSyncMessage,
  convertToBackendMessage,
} from './messageConversion';
export { deleteAllChatMessages } from './deleteAllChatMessages';
export { deleteMessages } from './deleteMessages';
export { fetchMessagesIfChatIsEmpty } from './history/fetchMessagesIfChatIsEmpty';
export { ChatHistoryFetcher, type ChatHistoryMessagePage } from './history/ChatHistoryFetcher';
export type { ServerChat, StoredMessagePage } from './history/storeServerMessagePage';
export { clearAllSyncMeta, deleteSyncMeta } from './legacySyncMeta';
export { mergeMessageLists, mergeNewMessages, type MergeStrategy } from './mergeMessages';
export {
  OfflineQueue,
  queueDeleteMessage,
  queueSendMessage,
  type OfflineAction,
  type OfflineQueueItem,
} from './offlineQueue';
export { runRequestWithMessageLocks } from './messageRequestsInFlight';
export * from './roleRecall';
export * from './roleRecallThoughts';
export * from './sendRoleRecalls';
export { normalizeServerMessages, repairBrokenMessages } from './serverMessages';
export {
  SyncService,
  SyncServiceImpl,
  type SyncResult,
  type SyncServiceStatus,
  type SyncStatusListener,
} from './SyncService';
export { writeMessagesToDatabase } from './writeMessagesToDatabase';
