import type { Locale } from '../../../http/texts';
import { en } from './en';
import { id } from './id';
import { ja } from './ja';
import { ko } from './ko';
import type { Phrasebook } from './phrasebook';
import { zhTW } from './zhTW';

export type { Hearing, Phrasebook } from './phrasebook';
export * from './topics';

export const phrasebooks: Record<Locale, Phrasebook> = { en, 'zh-TW': zhTW, id, ja, ko };

/** Reply languages by the names that prompts give them. */
const byName: [string, Phrasebook][] = [
  ['繁體中文', zhTW],
  ['簡體中文', zhTW],
  ['英語', en],
  ['日語', ja],
  ['韓語', ko],
  ['印尼語', id],
  ['西班牙語', en],
  ['法語', en],
];

/** The language that the texts ask for, the first text first; else the one the user writes in. */
export function choosePhrasebook(texts: string[], words: string): Phrasebook {
  for (const text of texts) {
    const named = byName
      .map(([name, phrases]) => ({ at: text.indexOf(name), phrases }))
      .filter(({ at }) => at >= 0)
      .sort((a, b) => a.at - b.at)[0];
    if (named) return named.phrases;
  }
  return recognise(words) ?? en;
}

/** Words that only one of the two languages has in nearly every sentence. */
const ENGLISH = /\b(the|you|is|are|it|i|my|what|was|do|to)\b/i;
const INDONESIAN = /\b(aku|kamu|yang|tidak|nggak|apa|saya|ini|itu|dan|banget|sudah)\b/i;

/** The language that somebody writes in; `usual` where the words could be that one, too. */
export function recognise(words: string, usual?: Phrasebook): Phrasebook | undefined {
  // The app's notes on what was done without words stand in brackets, and are always Chinese.
  const said = words.replace(/[[(（][^\])）]*[\])）]/g, '');
  if (/[぀-ヿ]/.test(said)) return ja;
  if (/[ㄱ-ㆎ가-힯]/.test(said)) return ko;
  if (/[一-鿿]/.test(said)) return usual === ja ? ja : zhTW;
  if (INDONESIAN.test(said) && !ENGLISH.test(said)) return id;
  if (ENGLISH.test(said) && !INDONESIAN.test(said)) return en;
  return usual;
}
