export * from './constants';
export { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
export { findUpdate } from './findUpdate';
export { restartWithUpdate } from './restartWithUpdate';
export * from './silentUpdate';
export { HotUpdateRetryLimitError, updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';
