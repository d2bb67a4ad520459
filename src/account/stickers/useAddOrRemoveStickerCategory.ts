import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { useAtomValue } from '@/core/state';
import {
  addOrRemoveStickerCategory,
  pendingStickerCategoryChangesAtom,
} from './pendingCategoryChanges';

/**
 * Returns the data about a category for analytics events, which identify categories by their names.
 */
export const getCategoryAnalyticsInfo = ({ name }: StickerCategory) => ({
  id: name,
  type: 'STICKER',
});

/**
 * Returns whether a sticker category is in the user's collection, and functions to add and remove
 * it.
 */
export function useAddOrRemoveStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    // Despite its name, `hasAddedOfficialStickerCategory` is a list: the categories in the user's
    // collection. `removeSticker` can also remove a whole category.
    hasAddedOfficialStickerCategory: addedCategories,
    removeSticker: removeCategory,
    addOfficialStickerCategory,
    stickerStats,
    refetchCustomerStickers,
  } = useRemoteStickers();
  const { id, name } = category;
  const pendingChange = useAtomValue(pendingStickerCategoryChangesAtom)[id];
  const isInCollection = addedCategories.some((added) => added.id === id);
  // The user cannot add stickers before the limit is loaded.
  const hasSpace =
    stickerStats !== undefined &&
    stickerStats.currentOfficialEmojis < (stickerStats.maxOfficialEmojis ?? 0);

  const track = (event: string) =>
    sensorTrack.click(event, { content_info: getCategoryAnalyticsInfo(category) });
  const showSaveError = (error: unknown) => {
    showErrorToast(error, t('保存失败，请稍后重试'));
    // Reload the collection, because the server may have made the change although the request
    // failed.
    void refetchCustomerStickers();
  };
  return {
    isAdded: pendingChange ? pendingChange === 'add' : isInCollection,
    // While the server is still removing this category, the user can always add it again, even if
    // the collection is full.
    canAdd: pendingChange === 'remove' || hasSpace,
    add: () => {
      track('add_emoji_click');
      addOrRemoveStickerCategory(id, 'add', () => addOfficialStickerCategory(id, name)).catch(
        showSaveError,
      );
    },
    remove: () => {
      track('remove_emoji_click');
      addOrRemoveStickerCategory(id, 'remove', () => removeCategory(id)).catch(showSaveError);
    },
  };
}
