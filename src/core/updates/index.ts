export * from './constants';
export { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
export { findUpdate } from './findUpdate';
export { restartIntoUpdate } from './restartIntoUpdate';
export * from './silentUpdate';
export { HotUpdateRetryLimitError, updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';
