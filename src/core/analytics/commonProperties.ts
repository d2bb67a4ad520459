import { Appearance } from 'react-native';
import { updateClient } from '@/platform/updates';
import { i18n, systemLanguage } from '../i18n';
import { colorSchemePreferenceAtom, store } from '../state';

function getThemeMode(): string {
  const preference = store.get(colorSchemePreferenceAtom);
  if (preference === 'light' || preference === 'dark') return preference;
  return Appearance.getColorScheme() === 'dark' ? 'auto_dark' : 'auto_light';
}

/** What every event tells. */
export const getCommonProperties = () => ({
  platform: 'app',
  language: i18n.language,
  locale_country: systemLanguage,
  theme_mode: getThemeMode(),
  hot_update_bundle_id: updateClient.getBundleId(),
  hot_update_cohort: updateClient.getCohort(),
});
