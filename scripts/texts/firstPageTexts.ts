import fs from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from '../runCommand';
import type { Dictionary } from './checkDictionaries';

export const STARTUP_TEXTS_PATH = path.join(PROJECT_ROOT, 'src', 'locales', 'firstPage.json');

/**
 * The language codes in `firstPage.json`. Keep the same order as in `DICTIONARY_LANGUAGES`, because
 * `createFirstPageTexts` finds the code of each dictionary by its index.
 */
const DICTIONARY_LANGUAGE_CODES = ['en', 'ind', 'ja', 'ko', 'zh-TW'];

export const readStartupTextKeys = (): string[] => {
  const texts = JSON.parse(fs.readFileSync(STARTUP_TEXTS_PATH, 'utf8')) as Record<
    string,
    Dictionary
  >;
  return Object.keys(texts.en ?? {});
};

/** Returns the content of `firstPage.json`, with the current texts of the dictionaries. */
export function createFirstPageTexts(dictionaries: Dictionary[], addedKeys: string[] = []): string {
  const keys = [...new Set([...readStartupTextKeys(), ...addedKeys])].sort();
  const texts = dictionaries.map((table, index) => [
    DICTIONARY_LANGUAGE_CODES[index],
    Object.fromEntries(keys.flatMap((key) => (table[key] ? [[key, table[key]]] : []))),
  ]);
  return `${JSON.stringify(Object.fromEntries(texts), null, 2)}\n`;
}
