import type { Locale } from '../../../http/texts';
import { en } from './en';
import { id } from './id';
import { ja } from './ja';
import { ko } from './ko';
import type { Phrasebook } from './phrasebook';
import { zhTW } from './zhTW';

export type { Phrasebook } from './phrasebook';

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
  // The app's notes on what was done without words stand in brackets, and are always Chinese.
  const said = words.replace(/[[(（][^\])）]*[\])）]/g, '');
  if (/[぀-ヿ]/.test(said)) return ja;
  if (/[가-힯]/.test(said)) return ko;
  return /[一-鿿]/.test(said) ? zhTW : en;
}
