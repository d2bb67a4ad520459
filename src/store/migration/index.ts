export {
  getMigrationProgress,
  isChatMigrated,
  isMigrated,
  migrateFromKVStore,
  readMessagesNotYetCopiedToDatabase,
  resetMigrationFlag,
  type KVMigrationProgress,
} from './keyValueMigration';
export { getChatByIdSync_INTERNAL } from './legacyChats';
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
