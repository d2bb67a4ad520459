import { queryOptions } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getStickerConfigList } from '@/core/remote-config';
import { getStickerList, getStickerStats } from './stickerApi';
import { buildStickerCatalogue, type StickerCatalogue } from './stickerCatalogue';
import type { StickerCategory, StickerItem } from './types';

const MINUTE_MS = 60_000;
const stickerCacheOptions = { staleTime: 5 * MINUTE_MS, gcTime: 30 * MINUTE_MS, retry: 2 };

export const userStickersQuery = queryOptions({
  queryKey: [queryKeys.customStickers],
  queryFn: getStickerList,
  ...stickerCacheOptions,
});

export const stickerStoreQuery = queryOptions({
  queryKey: [queryKeys.remoteStickers],
  queryFn: getStickerConfigList,
  ...stickerCacheOptions,
});

export const stickerStats = queryOptions({
  queryKey: [queryKeys.stickerStats],
  queryFn: getStickerStats,
  ...stickerCacheOptions,
});

interface CatalogueSources {
  own?: readonly StickerItem[];
  store?: readonly StickerCategory[];
  language: string;
}

/** The last result of `getOrBuildCatalogue`, with its parameters. */
let cached: { sources: CatalogueSources; catalogue: StickerCatalogue } | undefined;

/** Returns the sticker catalogue, which is cached until one of the parameters changes. */
export function getOrBuildCatalogue(
  own: CatalogueSources['own'],
  store: CatalogueSources['store'],
  language = i18n.language,
): StickerCatalogue {
  const isUnchanged =
    cached?.sources.own === own &&
    cached?.sources.store === store &&
    cached?.sources.language === language;
  if (cached && isUnchanged) return cached.catalogue;
  const catalogue = buildStickerCatalogue(own, store);
  cached = { sources: { own, store, language }, catalogue };
  return catalogue;
}

/**
 * Returns the sticker catalogue outside of React components. Until the stickers are loaded, it is
 * incomplete.
 */
export const getStickerCatalogue = (): StickerCatalogue =>
  getOrBuildCatalogue(
    queryClient.getQueryData(userStickersQuery.queryKey),
    queryClient.getQueryData(stickerStoreQuery.queryKey)?.categories,
  );
