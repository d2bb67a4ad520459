export { findEmotionallySimilarSticker } from './findEmotionallySimilarSticker';
export * from './stickerApi';
export {
  CUSTOM_STICKERS_CATEGORY_ID,
  findConfiguredSticker,
  getCustomStickersCategoryName,
  getOfficialStickersCategoryName,
  OFFICIAL_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_SOURCE,
  type StickerCatalogue,
  type StickerReference,
} from './stickerCatalogue';
export { getStickerCatalogue, userStickersQuery, stickerShopQuery } from './stickerSources';
export type * from './types';
export { useRemoteStickers } from './useRemoteStickers';
