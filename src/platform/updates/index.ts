import type { UpdateClient } from './types';

export { NIL_BUNDLE_ID, type AvailableUpdate, type UpdateClient } from './types';

/** A browser gets the newest bundle with each visit. */
export const updateClient: UpdateClient = {
  start: () => undefined,
  getBundleId: () => '',
  getMinBundleId: () => '',
  getChannel: () => '',
  getCohort: () => '',
  checkForUpdate: async () => null,
  reload: async () => undefined,
  getCrashHistory: () => [],
  clearCrashHistory: () => true,
};
