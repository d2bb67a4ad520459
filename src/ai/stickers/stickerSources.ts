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

export const stickerShopQuery = queryOptions({
  queryKey: [queryKeys.remoteStickers],
  queryFn: getStickerConfigList,
  ...stickerCacheOptions,
});

/** The query for how many stickers the user has, and how many are allowed. */
export const stickerStats = queryOptions({
  queryKey: [queryKeys.stickerStats],
  queryFn: getStickerStats,
  ...stickerCacheOptions,
});

interface StickerCatalogueSources {
  own?: readonly StickerItem[];
  store?: readonly StickerCategory[];
  language: string;
}

let cachedCatalogue: { sources: StickerCatalogueSources; catalogue: StickerCatalogue } | undefined;

/** Returns the sticker catalogue, which is cached until one of the parameters changes. */
export function getCachedStickerCatalogue(
  own: StickerCatalogueSources['own'],
  store: StickerCatalogueSources['store'],
  language = i18n.language,
): StickerCatalogue {
  const isUnchanged =
    cachedCatalogue?.sources.own === own &&
    cachedCatalogue?.sources.store === store &&
    cachedCatalogue?.sources.language === language;
  if (cachedCatalogue && isUnchanged) return cachedCatalogue.catalogue;
  const catalogue = buildStickerCatalogue(own, store);
  cachedCatalogue = { sources: { own, store, language }, catalogue };
  return catalogue;
}

/**
 * Returns the sticker catalogue, for code outside of React components. The catalogue is incomplete
 * until the stickers are loaded.
 */
export const getStickerCatalogue = (): StickerCatalogue =>
  getCachedStickerCatalogue(
    queryClient.getQueryData(userStickersQuery.queryKey),
    queryClient.getQueryData(stickerShopQuery.queryKey)?.categories,
  );
