export * from './mergeMemories';
export { resolvePromptMemoryList } from './resolvePromptMemoryList';
