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

let last: { sources: Sources; catalogue: StickerCatalogue } | undefined;

/** The catalogue of these answers, made anew only when one of them has changed. */
export function toCatalogue(
  own: Sources['own'],
  store: Sources['store'],
  language = i18n.language,
): StickerCatalogue {
  const known = last?.sources;
  if (!last || known?.own !== own || known?.store !== store || known?.language !== language) {
    last = { sources: { own, store, language }, catalogue: buildStickerCatalogue(own, store) };
  }
  return last.catalogue;
}

/** The catalogue for code that has no screen, as far as it is loaded. */
export const getStickerCatalogue = (): StickerCatalogue =>
  toCatalogue(
    queryClient.getQueryData(ownStickers.queryKey),
    queryClient.getQueryData(stickerStore.queryKey)?.categories,
  );
