import { toBackendLanguageTag } from './languages';

/** Sets the language of the page, by which screen readers choose their voice. */
export function setWebPageLanguage(language: string) {
  document.documentElement.lang = toBackendLanguageTag(language);
}
