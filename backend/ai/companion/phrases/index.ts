import type { Locale } from '../../../http/texts';
import { englishPhrasebook } from './en';
import { indonesianPhrasebook } from './id';
import { japanesePhrasebook } from './ja';
import { koreanPhrasebook } from './ko';
import type { Phrasebook } from './phrasebook';
import { traditionalChinesePhrasebook } from './zhTW';

export type { LanguagePatterns, Phrasebook } from './phrasebook';
export * from './topics';
export { toSimplified, toTraditional } from './zhTW/chineseScripts';

export const phrasebooks: Record<Locale, Phrasebook> = {
  en: englishPhrasebook,
  'zh-TW': traditionalChinesePhrasebook,
  id: indonesianPhrasebook,
  ja: japanesePhrasebook,
  ko: koreanPhrasebook,
};

const SIMPLIFIED_CHINESE = '簡體中文';

/** The phrasebooks, by the names of languages in prompts. */
const phrasebooksByLanguageName = new Map([
  ['繁體中文', traditionalChinesePhrasebook],
  [SIMPLIFIED_CHINESE, traditionalChinesePhrasebook],
  ['英語', englishPhrasebook],
  ['日語', japanesePhrasebook],
  ['韓語', koreanPhrasebook],
  ['印尼語', indonesianPhrasebook],
  ['西班牙語', englishPhrasebook],
  ['法語', englishPhrasebook],
]);

/** Returns the first language that the texts name. Earlier texts have priority. */
function findReplyLanguage(texts: string[]): string | undefined {
  for (const text of texts) {
    const [first] = [...phrasebooksByLanguageName.keys()]
      .filter((name) => text.includes(name))
      .sort((a, b) => text.indexOf(a) - text.indexOf(b));
    if (first) return first;
  }
  return undefined;
}

/** Returns the language that the prompt asks for, or else the language of the user's text. */
export function choosePhrasebook(texts: string[], text: string): Phrasebook {
  const language = findReplyLanguage(texts);
  return (
    (language && phrasebooksByLanguageName.get(language)) ||
    (recognizeLanguage(text) ?? englishPhrasebook)
  );
}

/** Whether the prompt's texts ask for Simplified Chinese. */
export const wantsSimplified = (texts: string[]): boolean =>
  findReplyLanguage(texts) === SIMPLIFIED_CHINESE;

/** Common words that distinguish English from Indonesian. */
const ENGLISH_WORDS = /\b(the|you|is|are|it|i|my|what|was|do|to)\b/i;
const INDONESIAN_WORDS = /\b(aku|kamu|yang|tidak|nggak|apa|saya|ini|itu|dan|banget|sudah)\b/i;

/** Recognizes the language of a text. If the text fits several languages, returns `fallback`. */
export function recognizeLanguage(text: string, fallback?: Phrasebook): Phrasebook | undefined {
  // Ignore the app's notes in brackets, which are always in Chinese.
  const said = text.replace(/[[(（][^\])）]*[\])）]/g, '');
  if (/[぀-ヿ]/.test(said)) return japanesePhrasebook;
  if (/[ㄱ-ㆎ가-힯]/.test(said)) return koreanPhrasebook;
  if (/[一-鿿]/.test(said))
    return fallback === japanesePhrasebook ? japanesePhrasebook : traditionalChinesePhrasebook;
  if (INDONESIAN_WORDS.test(said) && !ENGLISH_WORDS.test(said)) return indonesianPhrasebook;
  if (ENGLISH_WORDS.test(said) && !INDONESIAN_WORDS.test(said)) return englishPhrasebook;
  return fallback;
}
