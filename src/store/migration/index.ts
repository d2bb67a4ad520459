export {
  getMigrationProgress,
  isChatMigrated,
  isMigrated,
  migrateFromKVStore,
  readUncopiedRows,
  resetMigrationFlag,
  type KVMigrationProgress,
} from './kvMigration';
export { getChatByIdSync_INTERNAL } from './legacyChats';
export {
  getMigrationProgress as getGlobalMigrationProgress,
  getMigrationState,
  resetMigration,
  type ChatMigrationProgress,
  type MigrationState,
} from './historyUploadState';
export { useGlobalMigration } from './useGlobalMigration';
export { useHistoryUpload, type HistoryUploadState } from './useHistoryUpload';
