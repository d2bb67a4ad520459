export {
  closeDatabase,
  getAll,
  getDatabase,
  getFirst,
  isDatabaseInitialized,
  markDatabaseInitialized,
  resetDatabase_INTERNAL,
  runSQL,
  withTransaction,
} from './connection';
export { DEBUG_DB_LOGS } from './debugLogs';
export {
  MESSAGE_COLUMNS,
  messageActionTypeSql,
  messageGroupSenderIdSql,
  type MessageRow,
  type SyncMetaRow,
} from './schema';
export { shouldUseDatabase } from './shouldUseDatabase';
export { takeOverDatabase } from './tabOwner';
