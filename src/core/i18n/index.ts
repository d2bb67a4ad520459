export { getDefaultLanguageCode, i18n } from './i18n';
export { isLanguageLoaded, loadLanguage, switchLanguage, waitForTexts } from './languageTexts';
export { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from './languageNames';
export * from './languages';
export { systemLanguage } from './systemLanguage';
