import { useEffect, useState } from 'react';
import { communityDraftsAtom, store, useAtomValue } from '@/core/state';
import type { CommunityDraft } from '@/model';

const readDraft = (key: string) => store.get(communityDraftsAtom)[key];

const keepDraft = (key: string, draft: CommunityDraft) =>
  store.set(communityDraftsAtom, (drafts) => ({ ...drafts, [key]: draft }));

/**
 * What is being written, kept with every change. Without a key it lasts as long as the screen. One
 * screen stays with one key.
 */
export function useCommunityDraft(key: string | undefined, autoGenerateComments: boolean) {
  const [fresh] = useState<CommunityDraft>({ content: '', imageUri: null, autoGenerateComments });
  const [unkept, setUnkept] = useState(fresh);
  const kept = useAtomValue(communityDraftsAtom);

  // A visit leaves a draft, also an empty one.
  useEffect(() => {
    if (key && !readDraft(key)) keepDraft(key, fresh);
  }, [key, fresh]);

  return {
    draft: key ? (kept[key] ?? fresh) : unkept,
    change: (changes: Partial<CommunityDraft>): void => {
      if (key) keepDraft(key, { ...(readDraft(key) ?? fresh), ...changes });
      else setUnkept((known) => ({ ...known, ...changes }));
    },
    discard: (): void =>
      store.set(communityDraftsAtom, (drafts) =>
        Object.fromEntries(Object.entries(drafts).filter(([other]) => other !== key)),
      ),
  };
}
