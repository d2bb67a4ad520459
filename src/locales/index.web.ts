import { loadPiece } from '@/platform/pieces';
import firstPage from './firstPage.json';
import type { Dictionaries, LoadTexts, TranslationDictionary } from './types';

export type * from './types';

/** What the first page says, and the few texts that are looked up in other languages. */
export const firstTexts: Dictionaries = firstPage;

const pieces: Record<keyof Dictionaries, () => Promise<{ default: TranslationDictionary }>> = {
  en: () => import('./joined/en'),
  ind: () => import('./joined/id'),
  ja: () => import('./joined/ja'),
  ko: () => import('./joined/ko'),
  'zh-TW': () => import('./joined/zh_tw'),
};

/** A browser loads only the languages that it shows. */
export const loadTexts: LoadTexts | undefined = async (language) =>
  (await loadPiece(pieces[language])).default;
