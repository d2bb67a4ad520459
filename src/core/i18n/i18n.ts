import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { translationLoader, translationsLoadedAtStart } from '@/locales';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { setWebPageLanguage } from './setWebPageLanguage';
import { normalizeLanguageTag, supportedLanguages, type AppLanguage } from './languages';
import { systemLanguage } from './systemLanguage';

export const FALLBACK_LANGUAGE = 'en';
const NAMESPACE = 'translation';

/** Returns the language that the user has chosen, or the device's language at the first start. */
function getInitialLanguage(): AppLanguage {
  const stored = SyncStorage.getItem(STORAGE_KEYS.LANGUAGE);
  const language = normalizeLanguageTag(stored || systemLanguage);
  if (language !== stored) SyncStorage.trySetItem(STORAGE_KEYS.LANGUAGE, language);
  return language;
}

/**
 * Whether all texts of the user's language are loaded, which is always true on phones. Until then,
 * missing translations are shown as empty texts.
 */
let areTranslationsLoaded = !translationLoader;
export function markTranslationsLoaded(): void {
  areTranslationsLoaded = true;
}

/**
 * In browsers, only the first page's texts are loaded at the start. Code of other pages must await
 * `waitForTranslations`. To change the language, call `switchLanguage`, which also loads the texts.
 */
export const i18n = i18next.createInstance();

i18n.on('languageChanged', setWebPageLanguage);
void i18n.use(initReactI18next).init({
  resources: Object.fromEntries(
    Object.entries(translationsLoadedAtStart).map(([language, texts]) => [
      language,
      { [NAMESPACE]: texts },
    ]),
  ),
  lng: getInitialLanguage(),
  fallbackLng: FALLBACK_LANGUAGE,
  supportedLngs: supportedLanguages,
  load: 'currentOnly',
  interpolation: { escapeValue: false },
  // Turn off the separators, because keys are whole sentences, which can contain "." and ":".
  keySeparator: false,
  nsSeparator: false,
  returnNull: false,
  returnEmptyString: false,
  initAsync: false,
  // Translation keys are Chinese texts. Until the translations are loaded, show nothing instead of
  // the key.
  parseMissingKeyHandler: (key, defaultText?: string) =>
    defaultText ?? (areTranslationsLoaded ? key : ''),
});

/** Returns the language in which the app is shown now. */
export const getAppLanguage = (): AppLanguage => normalizeLanguageTag(i18n.language);

/** Adds translations that were loaded after startup. */
export function addTranslations(language: AppLanguage, texts: Record<string, string>): void {
  i18n.addResourceBundle(language, NAMESPACE, texts, true, true);
}
