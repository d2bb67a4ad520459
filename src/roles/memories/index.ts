export * from './memoryList';
export * from './memoryListCache';
export * from './memoryListLimit';
export * from './memoryTimestamps';
export * from './promptMemories';
