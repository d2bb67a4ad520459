export {
  getAppLanguage,
  // The name in the documented interface, although the result is not a default.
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
