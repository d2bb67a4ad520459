import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { updateOptimistically } from '@/core/events';
import { accountAtom, store, useAtomValue } from '@/core/state';

/**
 * Returns the data about a category for analytics events, which identify categories by their names.
 */
export const getCategoryTrackInfo = ({ name }: StickerCategory) => ({ id: name, type: 'STICKER' });

/**
 * Optimistic updates that the server has not confirmed yet, by category id. True means that the
 * category was added, false that it was removed.
 */
type PendingChanges = Record<string, boolean | undefined>;
const pendingChangesAtom = accountAtom<PendingChanges>({});

const changeCategory = (
  id: string,
  isAdded: boolean,
  send: () => Promise<void>,
): Promise<boolean> =>
  updateOptimistically<PendingChanges>(
    `stickers ${id}`,
    { [id]: isAdded },
    {
      read: () => store.get(pendingChangesAtom),
      show: (changed) =>
        store.set(pendingChangesAtom, (pendingChanges) => ({ ...pendingChanges, ...changed })),
      async send() {
        await send();
        return { [id]: undefined };
      },
    },
  );

/** Returns whether the user has added a category, with functions to add and remove the category. */
export function useStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: added,
    stickerStats,
    addOfficialStickerCategory,
    refetchCustomerStickers,
    removeSticker,
  } = useRemoteStickers();
  const { id, name } = category;
  const pendingChange = useAtomValue(pendingChangesAtom)[id];
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: getCategoryTrackInfo(category) });

  const showSaveError = (error: unknown) => {
    showErrorToast(error, t('保存失败，请稍后重试'));
    // Reload the collection, because the server may have made the change although the request
    // failed.
    void refetchCustomerStickers();
  };
  return {
    isAdded: pendingChange ?? added.some((one) => one.id === id),
    // The user can always undo an unconfirmed removal, even if the collection is full.
    canAdd: pendingChange !== undefined || currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      changeCategory(id, true, () => addOfficialStickerCategory(id, name)).catch(showSaveError);
    },
    remove: () => {
      track('remove_emoji_click');
      changeCategory(id, false, () => removeSticker(id)).catch(showSaveError);
    },
  };
}
