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

export function useAddOrRemoveStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: addedCategories,
    stickerStats,
    addOfficialStickerCategory,
    refetchCustomerStickers,
    removeSticker,
  } = useRemoteStickers();
  const { id, name } = category;
  const pendingChange = useAtomValue(pendingStickerCategoryChangesAtom)[id];
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: getCategoryAnalyticsInfo(category) });

  const showSaveError = (error: unknown) => {
    showErrorToast(error, t('保存失败，请稍后重试'));
    // Reload the collection, because the server may have made the change although the request
    // failed.
    void refetchCustomerStickers();
  };
  return {
    isAdded: pendingChange ?? addedCategories.some((added) => added.id === id),
    // While the server is still removing this category, the user can always add it again, even if
    // the collection is full.
    canAdd: pendingChange === false || currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      addOrRemoveStickerCategory(id, true, () => addOfficialStickerCategory(id, name)).catch(
        showSaveError,
      );
    },
    remove: () => {
      track('remove_emoji_click');
      addOrRemoveStickerCategory(id, false, () => removeSticker(id)).catch(showSaveError);
    },
  };
}
