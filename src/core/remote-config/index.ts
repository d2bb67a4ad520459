export * from './distribution';
export { getCrvConfig } from './getCrvConfig';
export * from './getters';
export { getLocalizedField, getVoiceDisplayName, normalizeLanguageRecord } from './localizedFields';
export * from './types';
export { fetchCorvelConfig, useCorvelConfig } from './useCorvelConfig';
export {
  getAndroidAuditVersion,
  getChangelog,
  getIosAuditVersion,
  // Other parts of the app know the oldest allowed version under this older name.
  getMinAppVersion as getLatestVersion,
} from './versions';
