import { useSyncExternalStore } from 'react';
import { i18n } from './i18n';

const subscribe = (listener: () => void): (() => void) => {
  i18n.on('languageChanged', listener);
  return () => i18n.off('languageChanged', listener);
};

const createTranslator = () => ({
  language: i18n.language,
  t: i18n.getFixedT(i18n.language),
});

let translation = createTranslator();

/**
 * Returns the same object until the language changes. With a new object for each call,
 * `useSyncExternalStore` would re-render endlessly.
 */
const getTranslator = () => {
  if (translation.language !== i18n.language) translation = createTranslator();
  return translation;
};

/**
 * Returns the language and the function `t`, which translates texts. Faster than the library's
 * hook, which copies the whole i18n instance for each component, for example for each row of a
 * list.
 */
export const useTranslation = () => useSyncExternalStore(subscribe, getTranslator, getTranslator);
