export { migrateFromKVStore, readMessagesNotYetCopiedToDatabase } from './keyValueMigration';
export { getChatByIdSync_INTERNAL } from './legacyChats';
export {
  getMigrationProgress,
  isChatMigrated,
  isMigrated,
  resetMigrationFlag,
  type KVMigrationProgress,
} from './legacyCopyState';
export { getMigrationProgress as getGlobalMigrationProgress } from './historyUploadProgress';
export {
  getMigrationState,
  resetMigration,
  type ChatMigrationProgress,
  type MigrationState,
} from './historyUploadState';
export {
  useChatHistoryUpload,
  useGlobalMigration,
  type ChatHistoryUploadState,
} from './useChatHistoryUpload';
