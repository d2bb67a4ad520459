import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { en, id, ja, ko, zh_tw } from '@/locales';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { applyPageLanguage } from './applyPageLanguage';
import { applyDateLocale } from './dateLocale';
import { normalizeLanguageTag, supportedLanguages, type AppLanguage } from './languages';
import { systemLanguage } from './systemLanguage';

const resources: Record<AppLanguage, { translation: Record<string, string> }> = {
  'zh-TW': { translation: zh_tw },
  en: { translation: en },
  ind: { translation: id },
  ja: { translation: ja },
  ko: { translation: ko },
};

/** The language chosen before, else the device's. */
function chooseStartLanguage(): AppLanguage {
  const stored = SyncStorage.getItem(STORAGE_KEYS.LANGUAGE);
  const language = normalizeLanguageTag(stored || systemLanguage);
  if (language !== stored) SyncStorage.setItem(STORAGE_KEYS.LANGUAGE, language);
  return language;
}

/** Ready as soon as it is imported. */
export const i18n = i18next.createInstance();

i18n.on('languageChanged', applyDateLocale);
i18n.on('languageChanged', applyPageLanguage);
void i18n.use(initReactI18next).init({
  resources,
  lng: chooseStartLanguage(),
  fallbackLng: 'en',
  supportedLngs: supportedLanguages,
  load: 'currentOnly',
  interpolation: { escapeValue: false },
  // Keys are whole sentences, in which both marks occur.
  keySeparator: false,
  nsSeparator: false,
  returnNull: false,
  returnEmptyString: false,
  initAsync: false,
});

export const getDefaultLanguageCode = (): AppLanguage => normalizeLanguageTag(i18n.language);
