export * from './distribution';
export { getCrvConfig } from './getCrvConfig';
export * from './getters';
export { getLocalizedField, getVoiceDisplayName, normalizeLanguageRecord } from './localizedFields';
export * from './types';
export { fetchCorvelConfig, useCorvelConfig } from './useCorvelConfig';
export * from './versions';
