import { updateOptimistically } from '@/core/events';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';

/**
 * The categories that the user has added (true) or removed (false), by category id. Contains only
 * changes that the server has not confirmed yet.
 */
export const pendingStickerCategoryChangesAtom = createAtomResetOnSignOut<
  Record<string, boolean | undefined>
>({});

/**
 * Adds or removes a sticker category, and shows the change immediately. Rejects if the change
 * cannot be saved.
 *
 * `saveAndReload` must send the change to the server and then reload the collection. Otherwise, the
 * screen would briefly show the old collection.
 */
export const addOrRemoveStickerCategory = (
  id: string,
  isAdded: boolean,
  saveAndReload: () => Promise<void>,
): Promise<boolean> =>
  updateOptimistically<{ isAdded: boolean | undefined }>(
    `stickers ${id}`,
    { isAdded },
    {
      read: () => ({ isAdded: atomStore.get(pendingStickerCategoryChangesAtom)[id] }),
      show: (shown) =>
        atomStore.set(pendingStickerCategoryChangesAtom, (changes) => ({
          ...changes,
          [id]: shown.isAdded,
        })),
      async send() {
        await saveAndReload();
        // The collection was reloaded and contains the change, so the pending change is no longer
        // needed.
        return { isAdded: undefined };
      },
    },
  );
