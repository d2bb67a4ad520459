import { atom, type WritableAtom } from 'jotai';
import { useEffect, useState } from 'react';
import { atomStore, communityDraftsAtom, useAtomValue } from '@/core/state';
import type { CommunityPostDraft } from '@/model';

type DraftAtom = WritableAtom<CommunityPostDraft, [CommunityPostDraft], void>;

/** Reads and writes the saved draft with this key. Returns `emptyDraft` if nothing is saved. */
const createSavedDraftAtom = (key: string, emptyDraft: CommunityPostDraft): DraftAtom =>
  atom(
    (get) => get(communityDraftsAtom)[key] ?? emptyDraft,
    (_get, set, draft) => set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: draft })),
  );

function saveDraftUnlessOneExists(key: string, draft: CommunityPostDraft): void {
  const isMissing = atomStore.get(communityDraftsAtom)[key] === undefined;
  if (isMissing) atomStore.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: draft }));
}

function deleteSavedDraft(key: string): void {
  atomStore.set(communityDraftsAtom, ({ [key]: _deleted, ...drafts }) => drafts);
}

/**
 * Holds the draft of a post. If `key` is set, saves the draft under this key after each change.
 * Otherwise, the draft is lost when the component unmounts. The key must not change while the
 * component is mounted.
 */
export function useCommunityPostDraft(key: string | undefined, shouldGenerateComments: boolean) {
  // Store the draft in an atom, so that `change` always reads the current draft, even after an
  // `await`.
  const [draftAtom] = useState((): DraftAtom => {
    const emptyDraft: CommunityPostDraft = {
      content: '',
      imageUri: null,
      autoGenerateComments: shouldGenerateComments,
    };
    return key ? createSavedDraftAtom(key, emptyDraft) : atom(emptyDraft);
  });

  // Save the draft even if it is still empty, because it also contains the comment setting. If the
  // user changes the default setting later, this draft must not change.
  useEffect(() => {
    if (key) saveDraftUnlessOneExists(key, atomStore.get(draftAtom));
  }, [key, draftAtom]);

  const change = (changes: Partial<CommunityPostDraft>): void =>
    atomStore.set(draftAtom, { ...atomStore.get(draftAtom), ...changes });

  return {
    draft: useAtomValue(draftAtom),
    change,
    /**
     * Sets or removes the image. Returns the previous file name, so that the caller can delete the
     * file.
     */
    exchangeImage(newName: string | null): string | null {
      const oldName = atomStore.get(draftAtom).imageUri;
      change({ imageUri: newName });
      return oldName;
    },
    /** Deletes the saved draft. Call this last, because any later change saves the draft again. */
    deleteDraft: () => {
      if (key) deleteSavedDraft(key);
    },
  };
}
