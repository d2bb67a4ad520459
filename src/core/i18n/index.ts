export { getDefaultLanguageCode, i18n, isLanguageLoaded, loadLanguage, waitForTexts } from './i18n';
export { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from './languageNames';
export * from './languages';
export { systemLanguage } from './systemLanguage';
