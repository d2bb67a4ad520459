/*
 * Collects the scene parts of the supported languages in one table with the locale as its key. It
 * also passes on parseActions and its types, so that other modules can import the data and its
 * parser from one place.
 */
import type { Locale } from '../../http/texts';
import { englishCommunityScenes } from './en';
import { indonesianCommunityScenes } from './id';
import { japaneseCommunityScenes } from './ja';
import { koreanCommunityScenes } from './ko';
import type { CommunityScenes } from './parseActions';
import { traditionalChineseCommunityScenes } from './zhTW';

export * from './parseActions';

/**
 * The Record type makes the table complete: a new Locale does not compile until it has scenes
 * here, so a lookup by locale needs no fallback. Keys must equal the Locale values, hence 'zh-TW'
 * with a hyphen although the module is called zhTW.
 */
export const communityScenes: Record<Locale, CommunityScenes> = {
  en: englishCommunityScenes,
  'zh-TW': traditionalChineseCommunityScenes,
  id: indonesianCommunityScenes,
  ja: japaneseCommunityScenes,
  ko: koreanCommunityScenes,
};
