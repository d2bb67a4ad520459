/*
 * Maps each locale to its prepared community texts; because of the `Record` type, a new `Locale`
 * without an entry here does not compile.
 */
import type { Locale } from '../../http/texts';
import { english } from './en';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import type { CommunityLines } from './parseLines';
import { traditionalChinese } from './zhTW';

export * from './parseLines';

export const communityLines: Record<Locale, CommunityLines> = {
  en: english,
  'zh-TW': traditionalChinese,
  id: indonesian,
  ja: japanese,
  ko: korean,
};
