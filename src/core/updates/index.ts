export * from './constants';
export type { HotUpdateCrashRecord, HotUpdateCrashRecords } from './crashRecords';
export { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
export * from './silentUpdate';
export { HotUpdateRetryLimitError, updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';
