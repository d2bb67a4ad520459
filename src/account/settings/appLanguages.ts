import { sensorTrack } from '@/core/analytics';
import { waitBriefly } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n, isLearned, learn, type AppLanguage } from '@/core/i18n';
import { updateProfile } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { isConnected } from '@/platform/network';

/** Each language names itself. */
export const APP_LANGUAGES: { value: AppLanguage; label: string }[] = [
  { value: 'en', label: 'English' },
  { value: 'zh-TW', label: '繁體中文' },
  { value: 'ja', label: '日本語' },
  { value: 'ko', label: '한국어' },
  { value: 'ind', label: 'Bahasa Indonesia' },
];

/** Lets the server write in the language, too. The device does not wait for it. */
async function tellAccount(languageCode: AppLanguage): Promise<void> {
  try {
    await updateProfile({ languageCode });
  } catch (error) {
    logger.warning('[settings] update language failed', error);
  }
}

/** The user can do nothing else meanwhile. */
const PATIENCE_MS = 10_000;

/** Brings the texts of a language. Without a network a browser would only wait for one. */
async function getTexts(languageCode: AppLanguage): Promise<void> {
  if (isLearned(languageCode)) return;
  if (await isConnected()) await waitBriefly(learn(languageCode), PATIENCE_MS);
  if (!isLearned(languageCode)) throw new Error('The texts are not here');
}

/** Rejects when the texts did not come. The account hears of it when it can. */
export async function changeAppLanguage(languageCode: AppLanguage): Promise<void> {
  sensorTrack.click('edit_settings_click', {
    content_info: { title: 'language', content: languageCode },
  });
  const signal = getSessionSignal();
  await rejectIfAborted(signal, getTexts(languageCode));
  SyncStorage.setItem(STORAGE_KEYS.LANGUAGE, languageCode);
  await i18n.changeLanguage(languageCode);
  void tellAccount(languageCode);
}
