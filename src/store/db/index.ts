export {
  closeDatabase,
  getDatabase,
  isDatabaseInitialized,
  markDatabaseInitialized,
} from './connection';
export { DEBUG_DB_LOGS } from './debugLogs';
export { resetDatabase_INTERNAL } from './resetDatabase';
export { getAll, getFirst, runSQL, withTransaction } from './runSql';
export {
  MESSAGE_COLUMNS,
  messageActionTypeSql,
  messageGroupSenderIdSql,
  type MessageRow,
  type SyncMetaRow,
} from './schema';
export { shouldUseDatabase } from './shouldUseDatabase';
export {
  hasChatDatabaseLock,
  takeDatabaseLockAndReloadPage,
  useHasChatDatabaseLock,
} from './chatDatabaseLock';
