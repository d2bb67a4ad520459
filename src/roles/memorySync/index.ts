export { convertAllContacts, convertContactToMemoryList } from './convertContacts';
export { recordDeletedMemoryIds } from './deletedMemories';
export * from './memoryApi';
export * from './memoryCache';
export * from './memorySyncPause';
export {
  sendMemoryChanges,
  updateMemoriesAcceptedByServer,
  type MemoryChanges,
} from './sendMemoryChanges';
export * from './storeRoleMemories';
export * from './syncAllContactMemories';
export * from './syncProgress';
export {
  hasAnyUnsentMemories,
  sendMemoriesBeforeSignOut,
  sendUnsentMemories,
} from './unsentMemories';
export { useBackgroundMemorySync } from './useBackgroundMemorySync';
export { deleteUnsentMemories, saveUnsentMemoriesForNextSignIn } from './unsentMemoryStore';
