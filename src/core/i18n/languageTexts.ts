import { translationLoader } from '@/locales';
import {
  addTranslations,
  FALLBACK_LANGUAGE,
  getAppLanguage,
  i18n,
  markTranslationsLoaded,
} from './i18n';
import type { AppLanguage } from './languages';

/*
 * On phones, the app bundle contains all translations, and `translationLoader` is undefined.
 * Browsers start with the texts of the first page in all languages, and download all other texts
 * for one language at a time.
 */

/** The requests for the texts of each language, including completed requests. */
const languageRequests = new Map<AppLanguage, Promise<void>>();
const loadedLanguages = new Set<AppLanguage>();

/** Whether the app can switch to a language without downloading translations. */
export const isLanguageLoaded = (language: AppLanguage): boolean =>
  !translationLoader || loadedLanguages.has(language);

/**
 * Loads all texts of a language, unless they are already loaded. Rejects if that fails. While the
 * device is offline, the loader tries again until it succeeds, so do not let the user wait without
 * a timeout.
 */
export function loadLanguage(language: AppLanguage): Promise<void> {
  if (!translationLoader) return Promise.resolve();
  const existingRequest = languageRequests.get(language);
  if (existingRequest) return existingRequest;
  const request = translationLoader(language).then((texts) => {
    addTranslations(language, texts);
    loadedLanguages.add(language);
  });
  languageRequests.set(language, request);
  // Remove a failed request, so that the next call tries again.
  request.catch(() => languageRequests.delete(language));
  return request;
}

/**
 * Loads the texts of the user's language, and those of the fallback language for missing
 * translations. Stays pending while the device is offline.
 */
export async function waitForTranslations(): Promise<void> {
  await Promise.all([loadLanguage(getAppLanguage()), loadLanguage(FALLBACK_LANGUAGE)]);
  markTranslationsLoaded();
}

/** The most recently chosen language. The texts of this language may still be loading. */
let chosenLanguage: AppLanguage | undefined;

/**
 * Loads the translations for a language, and then switches the app to this language, unless the
 * user has chosen another language in the meantime. Rejects if the translations cannot be loaded.
 */
export async function switchLanguage(language: AppLanguage): Promise<void> {
  chosenLanguage = language;
  await loadLanguage(language);
  if (chosenLanguage === language) await i18n.changeLanguage(language);
}
