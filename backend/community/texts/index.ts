/*
 * Collects the community texts of the supported languages in one table with the locale as its key.
 * It also passes on the thread parser, the character ids and their types; storeContent.ts, for
 * example, gets fictionalUserIds through this module.
 */
import type { Locale } from '../../http/texts';
import { englishCommunityTexts } from './en';
import { indonesianCommunityTexts } from './id';
import { japaneseCommunityTexts } from './ja';
import { koreanCommunityTexts } from './ko';
import type { CommunityTexts } from './parseThreads';
import { traditionalChineseCommunityTexts } from './zhTW';

export * from './parseThreads';

/**
 * A Locale without an entry is a compile error, so a lookup by locale finds texts for any valid
 * value. The entries hold the threads as unparsed strings, so a line with a wrong format raises
 * its error when the threads are parsed, not when this table is loaded.
 */
export const communityTexts: Record<Locale, CommunityTexts> = {
  en: englishCommunityTexts,
  'zh-TW': traditionalChineseCommunityTexts,
  id: indonesianCommunityTexts,
  ja: japaneseCommunityTexts,
  ko: koreanCommunityTexts,
};
