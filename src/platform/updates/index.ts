import type { AppUpdateDebugTools, AppUpdater } from './types';

export * from './types';

/** Does nothing, because browsers load the newest bundle with each visit. */
export const appUpdater: AppUpdater = {
  start: () => undefined,
  getBundleId: () => '',
  getBuiltInBundleId: () => '',
  getChannel: () => '',
  getCohort: () => '',
  checkForUpdate: async () => null,
  reload: async () => undefined,
  getCrashHistory: () => [],
  clearCrashHistory: () => undefined,
};

export const appUpdateDebugTools: AppUpdateDebugTools = {
  isStarted: () => false,
  getDefaultChannel: () => '',
  getFingerprint: () => '',
  setCohort: () => undefined,
  resetChannel: () => false,
  useDownloadProgress: () => ({ progress: 0, isDownloaded: false }),
};
