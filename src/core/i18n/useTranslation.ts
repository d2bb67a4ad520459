import { useSyncExternalStore } from 'react';
import { i18n } from './i18n';

const subscribe = (listener: () => void): (() => void) => {
  i18n.on('languageChanged', listener);
  return () => i18n.off('languageChanged', listener);
};

const createLanguageAndTranslator = () => ({
  language: i18n.language,
  t: i18n.getFixedT(i18n.language),
});

let translation = createLanguageAndTranslator();

/**
 * Returns the same object until the language changes. With a new object for each call,
 * `useSyncExternalStore` would re-render endlessly.
 */
const getLanguageAndTranslator = () => {
  if (translation.language !== i18n.language) translation = createLanguageAndTranslator();
  return translation;
};

/**
 * Returns the language and the function `t`, which translates texts. Faster than the library's
 * hook, which copies the whole i18n instance for each component, for example for each row of a
 * list.
 */
export const useTranslation = () =>
  useSyncExternalStore(subscribe, getLanguageAndTranslator, getLanguageAndTranslator);
