import { updateOptimistically } from '@/core/events';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';

type StickerCategoryChange = 'add' | 'remove';

/**
 * The categories that the user has added or removed, by category id. Contains only changes that the
 * server has not confirmed yet.
 */
export const pendingStickerCategoryChangesAtom = createAtomResetOnSignOut<
  Readonly<Record<string, StickerCategoryChange>>
>({});

/** Records a pending change of a category. If `change` is undefined, removes the record. */
const setPendingChange = (id: string, change: StickerCategoryChange | undefined): void =>
  atomStore.set(pendingStickerCategoryChangesAtom, ({ [id]: _, ...otherChanges }) =>
    change ? { ...otherChanges, [id]: change } : otherChanges,
  );

/**
 * Adds or removes a sticker category, and shows the change immediately. Rejects if the change
 * cannot be saved.
 *
 * `saveAndReload` must send the change to the server and then reload the collection, but must not
 * reject if only the reload fails. In that case, the old state is visible until the connection
 * returns, which reloads the collection.
 */
export async function addOrRemoveStickerCategory(
  id: string,
  change: StickerCategoryChange,
  saveAndReload: () => Promise<void>,
): Promise<void> {
  await updateOptimistically<{ pendingChange: StickerCategoryChange | undefined }>(
    `stickers ${id}`,
    { pendingChange: change },
    {
      read: () => ({ pendingChange: atomStore.get(pendingStickerCategoryChangesAtom)[id] }),
      show: ({ pendingChange }) => setPendingChange(id, pendingChange),
      async send() {
        await saveAndReload();
        // The reloaded collection contains the change, so it is no longer pending.
        return { pendingChange: undefined };
      },
    },
  );
}
