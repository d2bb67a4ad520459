export {
  getAppLanguage,
  // The documented interface requires this name, but the result is the current language.
  getAppLanguage as getDefaultLanguageCode,
  i18n,
} from './i18n';
export {
  isLanguageLoaded,
  loadLanguage,
  switchLanguage,
  waitForTranslations,
} from './languageTexts';
export { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from './languageNames';
export * from './languages';
export { systemLanguage } from './systemLanguage';
