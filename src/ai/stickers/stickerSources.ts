import { queryOptions } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getStickerConfigList } from '@/core/remote-config';
import { getStickerList, getStickerStats } from './stickerApi';
import { buildStickerCatalogue, type StickerCatalogue } from './stickerCatalogue';
import type { StickerCategory, StickerItem } from './types';

const MINUTE = 60_000;
const caching = { staleTime: 5 * MINUTE, gcTime: 30 * MINUTE, retry: 2 };

export const ownStickers = queryOptions({
  queryKey: [queryKeys.customStickers],
  queryFn: getStickerList,
  ...caching,
});

export const stickerStore = queryOptions({
  queryKey: [queryKeys.remoteStickers],
  queryFn: getStickerConfigList,
  ...caching,
});

export const stickerStats = queryOptions({
  queryKey: [queryKeys.stickerStats],
  queryFn: getStickerStats,
  ...caching,
});

interface Sources {
  own?: readonly StickerItem[];
  store?: readonly StickerCategory[];
  language: string;
}

let cached: { sources: Sources; catalogue: StickerCatalogue } | undefined;

/** Returns the catalogue, which is only rebuilt when one of the parameters has changed. */
export function toCatalogue(
  own: Sources['own'],
  store: Sources['store'],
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

/** Returns the catalogue outside of components. It may not be loaded yet. */
export const getStickerCatalogue = (): StickerCatalogue =>
  toCatalogue(
    queryClient.getQueryData(ownStickers.queryKey),
    queryClient.getQueryData(stickerStore.queryKey)?.categories,
  );
