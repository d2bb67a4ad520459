import { useEffect, useEffectEvent } from 'react';
import { atomStore, communityDraftsAtom, useAtomValue } from '@/core/state';
import type { CommunityPostDraft } from '@/model';
import { deleteDraftImageFile, usePostImagePicker } from './usePostImagePicker';

const readDraft = (key: string): CommunityPostDraft | undefined =>
  atomStore.get(communityDraftsAtom)[key];

/**
 * Saves a change. Does nothing if the draft was deleted, for example by a sign-out, because phones
 * can report a last change of the text while the screen closes.
 */
function changeDraft(key: string, changes: Partial<CommunityPostDraft>): void {
  const draft = readDraft(key);
  if (!draft) return;
  atomStore.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: { ...draft, ...changes } }));
}

/**
 * Provides the draft of a post with its image. Each change is saved under `key`. If there is no
 * draft yet, creates an empty one with the user's default setting for AI comments.
 */
export function useCommunityPostDraft(key: string, hasAiCommentsByDefault: boolean) {
  const savedDraft = useAtomValue(communityDraftsAtom)[key];
  const emptyDraft: CommunityPostDraft = {
    content: '',
    imageUri: null,
    autoGenerateComments: hasAiCommentsByDefault,
  };
  const createMissingDraft = useEffectEvent(() => {
    if (readDraft(key)) return;
    atomStore.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: emptyDraft }));
  });
  useEffect(() => createMissingDraft(), [key]);

  const { pickImage, removeImage } = usePostImagePicker((newFileName) => {
    const oldFileName = readDraft(key)?.imageUri ?? null;
    changeDraft(key, { imageUri: newFileName });
    deleteDraftImageFile(oldFileName);
  });

  function deleteDraft(): void {
    removeImage();
    atomStore.set(communityDraftsAtom, ({ [key]: _deleted, ...drafts }) => drafts);
  }

  return {
    draft: savedDraft ?? emptyDraft,
    change: (changes: Partial<CommunityPostDraft>) => changeDraft(key, changes),
    pickImage,
    removeImage,
    deleteDraft,
    /** Call this after publishing `oldDraft`. Keeps a draft that the user has changed since. */
    deleteDraftIfUnchanged(oldDraft: CommunityPostDraft): void {
      if (readDraft(key) === oldDraft) deleteDraft();
    },
  };
}
