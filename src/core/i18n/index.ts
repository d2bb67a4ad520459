export { getDefaultLanguageCode, i18n } from './i18n';
export * from './languages';
export { systemLanguage } from './systemLanguage';
