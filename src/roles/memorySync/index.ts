export { convertAllContacts, convertContactToMemoryList } from './convertContacts';
export * from './memoryApi';
export * from './memoryCache';
export * from './pause';
export * from './syncAllContactMemories';
export * from './syncProgress';
export { useBackgroundMemorySync } from './useBackgroundMemorySync';
