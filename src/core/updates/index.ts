export * from './constants';
export { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
export { findBundleUpdate } from './findBundleUpdate';
export { restartWithUpdate } from './restartWithUpdate';
export * from './silentUpdate';
export { HotUpdateRetryLimitError, updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';
