export {
  closeDatabase,
  getAll,
  getDatabase,
  getFirst,
  isDatabaseInitialized,
  markDatabaseInitialized,
  runSQL,
  withTransaction,
} from './connection';
export { DEBUG_DB_LOGS } from './debugLogs';
export { resetDatabase_INTERNAL } from './resetDatabase';
export {
  MESSAGE_COLUMNS,
  messageActionTypeSql,
  messageGroupSenderIdSql,
  type MessageRow,
  type ChatSyncStateRow,
} from './schema';
export { shouldUseDatabase } from './shouldUseDatabase';
export {
  hasChatDatabaseLock,
  takeDatabaseLockAndReloadPage,
  useHasChatDatabaseLock,
} from './chatDatabaseLock';
