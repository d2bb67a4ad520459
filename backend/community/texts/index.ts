import type { Locale } from '../../http/texts';
import { english } from './en';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import type { CommunityTexts } from './parseThreads';
import { traditionalChinese } from './zhTW';

export * from './parseThreads';

export const communityTexts: Record<Locale, CommunityTexts> = {
  en: english,
  'zh-TW': traditionalChinese,
  id: indonesian,
  ja: japanese,
  ko: korean,
};
