import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { startSessionWork } from '@/core/events';
import { i18n, isLearned, type AppLanguage } from '@/core/i18n';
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

/** Rejects when the texts did not come. The account hears of it when it can. */
export async function changeAppLanguage(languageCode: AppLanguage): Promise<void> {
  sensorTrack.click('edit_settings_click', {
    content_info: { title: 'language', content: languageCode },
  });
  // A browser would wait for the network, and change the language when nobody expects it any more.
  if (!isLearned(languageCode) && !(await isConnected())) throw new Error('The texts are not here');
  const { isOutlived } = startSessionWork();
  const former = i18n.language;
  SyncStorage.setItem(STORAGE_KEYS.LANGUAGE, languageCode);
  try {
    await i18n.changeLanguage(languageCode);
  } catch (error) {
    // Another one may have been chosen meanwhile.
    const isNewest = SyncStorage.getItem(STORAGE_KEYS.LANGUAGE) === languageCode;
    if (isNewest) SyncStorage.setItem(STORAGE_KEYS.LANGUAGE, former);
    throw error;
  }
  if (!isOutlived() && i18n.language === languageCode) void tellAccount(languageCode);
}
