import type { Locale } from '../../http/texts';
import { english } from './en';
import { indonesian } from './id';
import { japanese } from './ja';
import { korean } from './ko';
import type { CommunityScenes } from './parseActions';
import { traditionalChinese } from './zhTW';

export * from './parseActions';

export const communityScenes: Record<Locale, CommunityScenes> = {
  en: english,
  'zh-TW': traditionalChinese,
  id: indonesian,
  ja: japanese,
  ko: korean,
};
