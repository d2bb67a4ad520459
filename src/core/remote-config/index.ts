export * from './distribution';
export { getCrvConfig } from './getCrvConfig';
export * from './gettersWithFallback';
export * from './gettersWithoutFallback';
export { getLocalizedField, getVoiceDisplayName, normalizeLanguageRecord } from './localizedFields';
export * from './types';
export { fetchCorvelConfig, useCorvelConfig } from './useCorvelConfig';
export {
  getAndroidAuditVersion,
  getChangelog,
  getIosAuditVersion,
  // Other modules use the name `getLatestVersion`, but the function returns the oldest version that
  // users may still use, not the newest version.
  getMinAppVersion as getLatestVersion,
} from './versions';
