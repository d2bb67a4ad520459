import type { UpdateClient, UpdateDebugTools } from './types';

export * from './types';

/** Does nothing, because browsers load the newest bundle with each visit. */
export const updateClient: UpdateClient = {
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

export const updateDebugTools: UpdateDebugTools = {
  isStarted: () => false,
  getDefaultChannel: () => '',
  getFingerprint: () => '',
  setCohort: () => undefined,
  resetChannel: () => false,
  useDownloadProgress: () => ({ progress: 0, isDownloaded: false }),
};
