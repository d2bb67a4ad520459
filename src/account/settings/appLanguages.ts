import { sensorTrack } from '@/core/analytics';
import { waitWithTimeout } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { isLanguageLoaded, loadLanguage, switchLanguage, type AppLanguage } from '@/core/i18n';
import { updateProfile } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { isConnected } from '@/platform/network';

/** The languages of the app. Each label is in its own language. */
export const APP_LANGUAGES: { value: AppLanguage; label: string }[] = [
  { value: 'en', label: 'English' },
  { value: 'zh-TW', label: '繁體中文' },
  { value: 'ja', label: '日本語' },
  { value: 'ko', label: '한국어' },
  { value: 'ind', label: 'Bahasa Indonesia' },
];

/**
 * Sets the language of texts that the server sends by itself, such as push messages. Never rejects.
 */
async function updateAccountLanguage(languageCode: AppLanguage): Promise<void> {
  try {
    await updateProfile({ languageCode });
  } catch (error) {
    logger.warning('[settings] update language failed', error);
  }
}

/**
 * Timeout for downloading translations. It is short, because a loading indicator covers the screen
 * during the download.
 */
const LOAD_TRANSLATIONS_TIMEOUT_MS = 10_000;

/**
 * Loads the translations of a language. Browsers download them. Phones have all translations in the
 * app bundle.
 */
async function loadTranslations(languageCode: AppLanguage): Promise<void> {
  if (isLanguageLoaded(languageCode)) return;
  const isOnline = await isConnected();
  if (isOnline) await waitWithTimeout(loadLanguage(languageCode), LOAD_TRANSLATIONS_TIMEOUT_MS);
  if (!isLanguageLoaded(languageCode)) throw new Error('The dictionary could not be loaded');
}

/**
 * Changes the language of the app. Rejects, without a change, if the translations cannot be loaded.
 */
export async function changeAppLanguage(languageCode: AppLanguage): Promise<void> {
  sensorTrack.click('edit_settings_click', {
    content_info: { title: 'language', content: languageCode },
  });
  const signal = getSessionSignal();
  await rejectIfAborted(signal, loadTranslations(languageCode));
  SyncStorage.setItem(STORAGE_KEYS.LANGUAGE, languageCode);
  await switchLanguage(languageCode);
  void updateAccountLanguage(languageCode);
}
