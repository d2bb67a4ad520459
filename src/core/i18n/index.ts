export { getDefaultLanguageCode, i18n, isLearned, learn, textsReady } from './i18n';
export { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from './languageNames';
export * from './languages';
export { systemLanguage } from './systemLanguage';
