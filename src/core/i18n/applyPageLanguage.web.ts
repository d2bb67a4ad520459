import { toBackendLanguageTag } from './languages';

/** Screen readers choose their voice by the language that the page names. */
export function applyPageLanguage(language: string) {
  document.documentElement.lang = toBackendLanguageTag(language);
}
