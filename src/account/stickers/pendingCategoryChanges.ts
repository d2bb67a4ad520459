import { updateOptimistically } from '@/core/events';
import { accountAtom, store } from '@/core/state';

/**
 * The categories that the user has added (true) or removed (false), by category id. Contains only
 * changes that the server has not confirmed yet.
 */
export const pendingCategoryChangesAtom = accountAtom<Record<string, boolean | undefined>>({});

/**
 * Shows immediately that a category was added or removed, and then sends the change.
 * `saveAndReload` must resolve only after the collection was reloaded, because the screen then shows
 * the reloaded collection. Rejects if the change cannot be saved.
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
      read: () => ({ isAdded: store.get(pendingCategoryChangesAtom)[id] }),
      show: (shown) =>
        store.set(pendingCategoryChangesAtom, (changes) => ({ ...changes, [id]: shown.isAdded })),
      async send() {
        await saveAndReload();
        // The collection was reloaded and contains the change, so the pending change is no longer
        // needed.
        return { isAdded: undefined };
      },
    },
  );
