import { i18n } from '@/core/i18n';
import type { PromptSticker } from '../prompt/chat/promptStickers';
import type { StickerCategory, StickerItem } from './types';

export const CUSTOM_STICKERS_CATEGORY_ID = 'CUSTOM';
/**
 * The id of the tab that opens the sticker store. The tab is an entry in the list of categories,
 * but has no stickers.
 */
export const OFFICIAL_STICKERS_CATEGORY_ID = 'STORE';
/**
 * The `source` of sticker packs from the sticker store. Stickers that the user has uploaded have no
 * `source`.
 */
export const OFFICIAL_STICKERS_CATEGORY_SOURCE = 'official';

export const getCustomStickersCategoryName = (): string => i18n.t('自定义');
export const getOfficialStickersCategoryName = (): string => i18n.t('官方表情商店');

export interface StickerReference {
  id?: string;
  name?: string;
}

const addCategoryNameAndIdToStickers = (category: StickerCategory): StickerCategory => ({
  ...category,
  stickers: category.stickers.map((sticker) => ({
    ...sticker,
    category: category.name,
    categoryId: category.id,
  })),
});

const getStickersWithImage = (categories: readonly StickerCategory[]): StickerItem[] =>
  categories
    .filter(({ id }) => id !== OFFICIAL_STICKERS_CATEGORY_ID)
    .flatMap(({ stickers }) => stickers)
    .filter(({ image }) => image);

/**
 * Finds a sticker by its name, or by its id if no sticker has the name. If several stickers have
 * the name, prefers the one with the id.
 */
export function findConfiguredSticker(
  { id, name }: StickerReference,
  categories: readonly StickerCategory[],
): StickerItem | undefined {
  const stickers = getStickersWithImage(categories);
  const stickersWithName = name ? stickers.filter((sticker) => sticker.name === name) : [];
  const findById = (candidates: readonly StickerItem[]) =>
    id ? candidates.find((sticker) => sticker.id === id) : undefined;
  return findById(stickersWithName) ?? stickersWithName[0] ?? findById(stickers);
}

export interface StickerCatalogue {
  /** All categories with their stickers, including categories that the user has not added. */
  allStickers: StickerCategory[];
  /** The user's own stickers, the added sticker packs and the sticker store, in this order. */
  shownCategories: StickerCategory[];
  /**
   * The sticker packs that the user has added from the store. In the user's list of stickers, each
   * pack is a single entry.
   */
  addedCategories: StickerItem[];
  /** The stickers that roles can send. */
  offeredStickers: StickerItem[];
  /** The ids and names of `offeredStickers`, for prompts. */
  promptStickers: PromptSticker[];
}

/**
 * Builds the catalogue from the stickers and sticker packs that the user has added, and from the
 * categories of the sticker store. Each parameter is undefined until its data has been loaded.
 */
export function buildStickerCatalogue(
  userStickers: readonly StickerItem[] | undefined,
  store: readonly StickerCategory[] = [],
): StickerCatalogue {
  const storeCategories = store.map(addCategoryNameAndIdToStickers);
  const custom = {
    id: CUSTOM_STICKERS_CATEGORY_ID,
    name: getCustomStickersCategoryName(),
    image: '',
    stickers: [...(userStickers ?? [])],
  };
  const customCategories = userStickers ? [addCategoryNameAndIdToStickers(custom)] : [];
  const storeEntry = {
    id: OFFICIAL_STICKERS_CATEGORY_ID,
    name: getOfficialStickersCategoryName(),
    image: '',
    stickers: [],
  };

  const addedCategories = (userStickers ?? []).filter(
    ({ source }) => source === OFFICIAL_STICKERS_CATEGORY_SOURCE,
  );
  const addedIds = [...new Set(addedCategories.map(({ id }) => id))];
  const shownCategories = [
    ...customCategories,
    ...addedIds.flatMap((id) => storeCategories.find((category) => category.id === id) ?? []),
    storeEntry,
  ];
  const offeredStickers = shownCategories
    .flatMap(({ stickers }) => stickers)
    .filter(({ image }) => image !== '');
  return {
    allStickers: [...customCategories, ...storeCategories, storeEntry],
    shownCategories,
    addedCategories,
    offeredStickers,
    promptStickers: offeredStickers.map(({ id, name }) => ({ id, name })),
  };
}
