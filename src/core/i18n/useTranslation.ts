import { useSyncExternalStore } from 'react';
import { i18n } from './i18n';

const follow = (onChange: () => void): (() => void) => {
  i18n.on('languageChanged', onChange);
  return () => i18n.off('languageChanged', onChange);
};

const read = () => ({ language: i18n.language, t: i18n.getFixedT(i18n.language) });

let texts = read();

const getTexts = () => {
  if (texts.language !== i18n.language) texts = read();
  return texts;
};

/**
 * The same as the library's, for rows that come by the dozen: there it copies the whole instance for
 * every component.
 */
export const useTranslation = () => useSyncExternalStore(follow, getTexts, getTexts);
