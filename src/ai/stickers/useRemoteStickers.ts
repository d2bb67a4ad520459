import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { findEmotionallySimilarSticker } from './findEmotionallySimilarSticker';
import { deleteSticker, uploadOfficialStickerCategory } from './stickerApi';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  findConfiguredSticker,
  getCustomStickersCategoryName,
  OFFICIAL_STICKERS_CATEGORY_ID,
  type StickerCatalogue,
  type StickerReference,
} from './stickerCatalogue';
import {
  getCachedStickerCatalogue,
  stickerShopQuery,
  stickerStats,
  userStickersQuery,
} from './stickerSources';
import type { StickerItem } from './types';

const getStickersAndSearchFunctions = ({
  allStickers,
  shownCategories,
  addedCategories,
  offeredStickers,
  promptStickers,
}: StickerCatalogue) => {
  const findRemoteSticker = (query: StickerReference) =>
    findConfiguredSticker(query, shownCategories);
  return {
    allStickers,
    hasData: allStickers.length > 0,
    shouldShowStickerCategories: shownCategories,
    transformedRemoteStickerListForAI: promptStickers,
    hasAddedOfficialStickerCategory: addedCategories,
    customStickers: allStickers.filter(({ id }) => id === CUSTOM_STICKERS_CATEGORY_ID),
    remoteStickersWithCategories: allStickers.map(({ id, name, image, stickers }) => ({
      id,
      name,
      image,
      count: stickers.length,
    })),
    getStickersByRemoteCategory: (categoryId: string): StickerItem[] =>
      allStickers.find(({ id }) => id === categoryId)?.stickers ?? [],
    findRemoteSticker,
    findRemoteStickerById: (id: string) => findRemoteSticker({ id }),
    findRemoteStickersByName: (name: string): StickerItem[] =>
      shownCategories
        .filter(({ id }) => id !== OFFICIAL_STICKERS_CATEGORY_ID)
        .flatMap(({ stickers }) => stickers)
        .filter((sticker) => sticker.image && sticker.name === name),
    findSimilarRemoteSticker: (name: string) =>
      findEmotionallySimilarSticker(name, offeredStickers),
  };
};

/** Returns the user's stickers and the stickers in the store. All components share one cache. */
export function useRemoteStickers() {
  const { i18n } = useTranslation();
  const own = useQuery(userStickersQuery);
  const store = useQuery(stickerShopQuery);
  const stats = useQuery(stickerStats);

  const categories = store.data?.categories;
  const catalogue = useMemo(
    () =>
      getStickersAndSearchFunctions(getCachedStickerCatalogue(own.data, categories, i18n.language)),
    [own.data, categories, i18n.language],
  );

  const { refetch: refetchOwn } = own;
  const { refetch: refetchStore } = store;
  const { refetch: refetchStats } = stats;
  const operations = useMemo(() => {
    const refetchStickers = async (): Promise<void> => {
      await Promise.all([refetchStore(), refetchOwn(), refetchStats()]);
    };
    return {
      refetchStickers,
      refetchRemoteSticker: refetchStore,
      refetchCustomerStickers: refetchOwn,
      refetchStickerStats: refetchStats,
      async addOfficialStickerCategory(id: string, name: string): Promise<void> {
        await uploadOfficialStickerCategory({ id, name });
        await refetchStickers();
      },
      async removeSticker(id: string): Promise<void> {
        await deleteSticker(id);
        await refetchStickers();
      },
      /**
       * Deletes a sticker of the user. Does nothing for stickers from the store, which cannot be
       * deleted.
       */
      async deleteCustomerStickers({ id, category }: Partial<StickerItem>): Promise<void> {
        if (!id || category !== getCustomStickersCategoryName()) return;
        await deleteSticker(id);
        await refetchOwn();
      },
    };
  }, [refetchOwn, refetchStore, refetchStats]);

  return {
    ...catalogue,
    ...operations,
    customStickersCount: own.data?.length ?? 0,
    remoteStickerData: store.data,
    remoteStickerLoading: store.isLoading,
    remoteStickerError: store.error,
    /** Whether the user's own stickers are known. Stays true if loading them again fails. */
    hasLoadedCustomStickers: own.data !== undefined,
    customStickersLoading: own.isLoading,
    customStickersError: own.error,
    /**
     * Ignores retries and later requests to the store, so that the user's own stickers are visible
     * in the meantime.
     */
    isLoading: own.isLoading || (!store.isFetched && store.failureCount === 0),
    stickerStats: stats.data,
    stickerStatsLoading: stats.isLoading,
    stickerStatsError: stats.error,
    checkCanUploadMoreCustomStickers: (): boolean =>
      !!stats.data && stats.data.currentCustomEmojis < stats.data.maxCustomEmojis,
  };
}
