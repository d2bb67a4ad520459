import { atom } from 'jotai';
import { useEffect, useState } from 'react';
import { getSessionSignal } from '@/core/events';
import { atomStore, communityDraftsAtom, useAtomValue } from '@/core/state';
import type { CommunityPostDraft } from '@/model';
import { deleteDraftImageFile, usePostImagePicker } from './usePostImagePicker';

/**
 * Opens the draft that is saved under `key`, or an empty draft. Saves the draft after each change.
 * Without a `key`, the draft is never saved.
 */
function openDraft(key: string | undefined, emptyDraft: CommunityPostDraft) {
  const session = getSessionSignal();
  const savedDraft = key ? atomStore.get(communityDraftsAtom)[key] : undefined;
  const draftAtom = atom(savedDraft ?? emptyDraft);
  let isDeleted = false;

  function save(): void {
    if (!key || isDeleted || session.aborted) return;
    const draft = atomStore.get(draftAtom);
    atomStore.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: draft }));
  }

  function change(changes: Partial<CommunityPostDraft>): void {
    atomStore.set(draftAtom, (draft) => ({ ...draft, ...changes }));
    save();
  }

  return {
    draftAtom,
    save,
    change,
    /** Sets or removes the image, and deletes the file of the previous image. */
    replaceImage(newFileName: string | null): void {
      const { imageUri: oldFileName } = atomStore.get(draftAtom);
      change({ imageUri: newFileName });
      deleteDraftImageFile(oldFileName);
    },
    /** Deletes the saved draft. Later changes are not saved. */
    deleteSavedDraft(): void {
      isDeleted = true;
      if (key) atomStore.set(communityDraftsAtom, ({ [key]: _deleted, ...drafts }) => drafts);
    },
  };
}

/**
 * Provides the draft of a post with its image. If `key` is set, the draft is saved under this key.
 * Otherwise, the draft is lost when the component unmounts. A new `key` has no effect until the
 * component is mounted again.
 */
export function useCommunityPostDraft(key: string | undefined, shouldGenerateComments: boolean) {
  const [openedDraft] = useState(() =>
    openDraft(key, {
      content: '',
      imageUri: null,
      autoGenerateComments: shouldGenerateComments,
    }),
  );
  const { draftAtom, save, change, replaceImage, deleteSavedDraft } = openedDraft;
  // Save the draft even if it is still empty, because it also contains the comment setting. If the
  // user changes the default setting later, this draft must not change.
  useEffect(() => save(), [save]);

  const { pickImage, removeImage } = usePostImagePicker(replaceImage);
  return {
    draft: useAtomValue(draftAtom),
    change,
    pickImage,
    removeImage,
    deleteDraft(): void {
      removeImage();
      deleteSavedDraft();
    },
  };
}
