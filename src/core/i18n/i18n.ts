import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { initialTexts, loadTexts } from '@/locales';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { applyPageLanguage } from './applyPageLanguage';
import { normalizeLanguageTag, supportedLanguages, type AppLanguage } from './languages';
import { systemLanguage } from './systemLanguage';

/*
 * On phones, the app bundle contains all translations, and `loadTexts` is undefined. Browsers start
 * with the texts of the first page in all languages, and download all other texts for one language
 * at a time.
 */

const FALLBACK_LANGUAGE = 'en';
const NAMESPACE = 'translation';

/** Returns the language that the user has chosen, or the device's language at the first start. */
function getInitialLanguage(): AppLanguage {
  const stored = SyncStorage.getItem(STORAGE_KEYS.LANGUAGE);
  const language = normalizeLanguageTag(stored || systemLanguage);
  if (language !== stored) SyncStorage.note(STORAGE_KEYS.LANGUAGE, language);
  return language;
}

let areTextsLoaded = !loadTexts;

/**
 * Translates texts. In browsers, only the first page can use it before `waitForTexts` has resolved.
 */
export const i18n = i18next.createInstance();

i18n.on('languageChanged', applyPageLanguage);
void i18n.use(initReactI18next).init({
  resources: Object.fromEntries(
    Object.entries(initialTexts).map(([language, texts]) => [language, { [NAMESPACE]: texts }]),
  ),
  lng: getInitialLanguage(),
  fallbackLng: FALLBACK_LANGUAGE,
  supportedLngs: supportedLanguages,
  load: 'currentOnly',
  interpolation: { escapeValue: false },
  // Keys are whole sentences, which can contain "." and ":".
  keySeparator: false,
  nsSeparator: false,
  returnNull: false,
  returnEmptyString: false,
  initAsync: false,
  // Translation keys are Chinese texts. Until the translations are loaded, show nothing instead of
  // the key.
  parseMissingKeyHandler: (key, defaultText?: string) => defaultText ?? (areTextsLoaded ? key : ''),
});

/** The requests for the texts of each language, also completed ones. */
const languageRequests = new Map<AppLanguage, Promise<void>>();
const loadedLanguages = new Set<AppLanguage>();

/** Whether all texts of a language are loaded, so that the user can switch to it while offline. */
export const isLanguageLoaded = (language: AppLanguage): boolean =>
  !loadTexts || loadedLanguages.has(language);

/**
 * Loads all texts of a language, unless they are already loaded. Rejects if that fails. While the
 * device is offline, the promise may stay pending.
 */
export function loadLanguage(language: AppLanguage): Promise<void> {
  if (!loadTexts) return Promise.resolve();
  const existingRequest = languageRequests.get(language);
  if (existingRequest) return existingRequest;
  const request = loadTexts(language).then((texts) => {
    i18n.addResourceBundle(language, NAMESPACE, texts, true, true);
    loadedLanguages.add(language);
  });
  languageRequests.set(language, request);
  // Remove a failed request, so that the next call tries again.
  request.catch(() => languageRequests.delete(language));
  return request;
}

/** Resolves when all texts of the user's language are loaded. */
export async function waitForTexts(): Promise<void> {
  await Promise.all([loadLanguage(getDefaultLanguageCode()), loadLanguage(FALLBACK_LANGUAGE)]);
  areTextsLoaded = true;
}

if (loadTexts) {
  const changeLanguage = i18n.changeLanguage;
  let chosenLanguage: string | undefined;
  // Load the texts before switching the language. Do not switch if the user has chosen another
  // language in the meantime.
  i18n.changeLanguage = async (language, callback) => {
    chosenLanguage = language;
    await loadLanguage(normalizeLanguageTag(language));
    return chosenLanguage === language ? changeLanguage(language, callback) : i18n.t;
  };
}

/** Returns the language of the interface. */
export const getDefaultLanguageCode = (): AppLanguage => normalizeLanguageTag(i18n.language);
