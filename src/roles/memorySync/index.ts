export { convertAllContacts, convertContactToMemoryList } from './convertContacts';
export { noteDeletedMemories } from './deletedMemories';
export * from './memoryApi';
export * from './memoryCache';
export * from './pause';
export { sendMemories, takeAnswers, type MemoryChanges } from './sendMemories';
export * from './storeMemoryList';
export * from './syncAllContactMemories';
export * from './syncProgress';
export { sendUnsentMemories } from './unsentMemories';
export { useBackgroundMemorySync } from './useBackgroundMemorySync';
export {
  forgetWaitingMemories,
  hasWaitingMemories,
  keepWaitingMemories,
  sendWaitingMemories,
} from './waitingMemories';
