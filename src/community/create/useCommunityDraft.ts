import { useEffect, useState } from 'react';
import { communityDraftsAtom, store, useAtomValue } from '@/core/state';
import type { CommunityDraft } from '@/model';

const readDraft = (key: string) => store.get(communityDraftsAtom)[key];

const saveDraft = (key: string, draft: CommunityDraft) =>
  store.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: draft }));

function deleteDraft(key: string): void {
  store.set(communityDraftsAtom, ({ [key]: _deleted, ...drafts }) => drafts);
}

/**
 * Holds the draft of a post, and saves it after each change. Without a key, the draft exists only
 * until the component unmounts. The key must not change while the component is mounted.
 */
export function useCommunityDraft(key: string | undefined, autoGenerateComments: boolean) {
  const [emptyDraft] = useState<CommunityDraft>({
    content: '',
    imageUri: null,
    autoGenerateComments,
  });
  const [unsavedDraft, setUnsavedDraft] = useState(emptyDraft);
  const savedDrafts = useAtomValue(communityDraftsAtom);

  // Save an empty draft when the screen opens, unless there is a saved draft.
  useEffect(() => {
    if (key && !readDraft(key)) saveDraft(key, emptyDraft);
  }, [key, emptyDraft]);

  function change(changes: Partial<CommunityDraft>): void {
    if (!key) {
      setUnsavedDraft((draft) => ({ ...draft, ...changes }));
      return;
    }
    const draft = readDraft(key) ?? emptyDraft;
    saveDraft(key, { ...draft, ...changes });
  }

  return {
    draft: key ? (savedDrafts[key] ?? emptyDraft) : unsavedDraft,
    change,
    discard: () => {
      if (key) deleteDraft(key);
    },
  };
}
