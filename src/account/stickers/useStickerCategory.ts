import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { updateOptimistically } from '@/core/events';
import { accountAtom, store, useAtomValue } from '@/core/state';

/**
 * Returns the data about a category for analytics events, which identify categories by their names.
 */
export const getCategoryAnalyticsInfo = ({ name }: StickerCategory) => ({
  id: name,
  type: 'STICKER',
});

/**
 * The categories that the user has added (true) or removed (false), by category id. Contains only
 * changes that the server has not confirmed yet.
 */
const pendingCategoryChangesAtom = accountAtom<Record<string, boolean | undefined>>({});

/**
 * Shows immediately that a category was added or removed, and then sends the change. `send` must
 * resolve only after the collection was reloaded, because the screen then shows the reloaded
 * collection.
 */
const changeStickerCollection = (
  id: string,
  isAdded: boolean,
  send: () => Promise<void>,
): Promise<boolean> =>
  updateOptimistically<{ isAdded: boolean | undefined }>(
    `stickers ${id}`,
    { isAdded },
    {
      read: () => ({ isAdded: store.get(pendingCategoryChangesAtom)[id] }),
      show: (shown) =>
        store.set(pendingCategoryChangesAtom, (changes) => ({ ...changes, [id]: shown.isAdded })),
      async send() {
        await send();
        // The collection was reloaded and contains the change, so the pending change is no longer
        // needed.
        return { isAdded: undefined };
      },
    },
  );

/** Returns whether the user has added a category, with functions to add and remove the category. */
export function useStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: addedCategories,
    stickerStats,
    addOfficialStickerCategory,
    refetchCustomerStickers,
    removeSticker,
  } = useRemoteStickers();
  const { id, name } = category;
  const pendingChange = useAtomValue(pendingCategoryChangesAtom)[id];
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
    // The user can always undo a removal that the server has not confirmed, even if the collection
    // is full.
    canAdd: pendingChange === false || currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      changeStickerCollection(id, true, () => addOfficialStickerCategory(id, name)).catch(
        showSaveError,
      );
    },
    remove: () => {
      track('remove_emoji_click');
      changeStickerCollection(id, false, () => removeSticker(id)).catch(showSaveError);
    },
  };
}
