import { importCodeChunkWithRetry } from '@/platform/lazy-import';
import firstPage from './firstPage.json';
import type { Dictionaries, TranslationDictionary, TranslationLoader } from './types';

export type * from './types';

/** The texts of the first page in all languages. The other texts load later. */
export const translationsLoadedAtStart: Dictionaries = firstPage;

const textImportersByLanguage: Record<
  keyof Dictionaries,
  () => Promise<{ default: TranslationDictionary }>
> = {
  en: () => import('./joined/en'),
  ind: () => import('./joined/id'),
  ja: () => import('./joined/ja'),
  ko: () => import('./joined/ko'),
  'zh-TW': () => import('./joined/zh_tw'),
};

/**
 * Downloads all texts of a language. Only browsers need this, because the phone app contains the
 * texts of all languages.
 */
export const translationLoader: TranslationLoader | undefined = async (language) => {
  const { default: texts } = await importCodeChunkWithRetry(textImportersByLanguage[language]);
  return texts;
};
