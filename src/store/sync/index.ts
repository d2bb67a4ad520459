export type * from './serverTypes';
export * from './chatMessagesApi';
export {
  batchConvertToBackendMessages,
  canSyncMessage,
  convertToBackendMessage,
} from './messageConversion';
export { deleteAllChatMessages } from './deleteAllChatMessages';
export { deleteMessages } from './deleteMessages';
export { isAlreadyRecalledError } from './isAlreadyRecalledError';
export { fetchMessagesIfChatIsEmpty } from './history/fetchMessagesIfChatIsEmpty';
export { ChatHistoryFetcher } from './history/ChatHistoryFetcher';
export type { ChatHistoryMessagePage } from './history/ChatPageFetcher';
export type { StoredMessagePage } from './history/storePageInDatabase';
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
export {
  finalizeRoleRecalledMessageSync,
  isRoleRecalledSyncRecallFailed,
  type RoleRecallResult,
} from './recallRoleMessages';
export { normalizeServerMessages, repairBrokenMessages } from './serverMessages';
export type { SyncResult, SyncServiceStatus, SyncStatusListener } from './PendingMessageUploader';
export { SyncService, SyncServiceImpl } from './SyncService';
export { waitUntilOfflineQueueIsRestored } from './waitUntilOfflineQueueIsRestored';
export { writeMessagesToDatabase } from './writeMessagesToDatabase';
