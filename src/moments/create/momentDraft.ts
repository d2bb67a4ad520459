import { momentDraftAtom, store } from '@/core/state';

/** What the user is writing. */
export interface MomentContent {
  text: string;
  /** As it is stored: the name of a kept picture, or its address in the web. */
  image?: string;
}

export function readDraft(): MomentContent {
  const draft = store.get(momentDraftAtom);
  return { text: draft?.content ?? '', image: draft?.image ?? undefined };
}

/** Blanks alone are not worth keeping. */
export const isEmpty = ({ text, image }: MomentContent): boolean => !image && !text.trim();

export const saveDraft = (content: MomentContent): void =>
  store.set(
    momentDraftAtom,
    isEmpty(content)
      ? null
      : { content: content.text, image: content.image ?? null, visibility: 'public' },
  );

/** After a post; what was written since is another draft. */
export function clearDraft(posted: MomentContent): void {
  const { text, image } = readDraft();
  if (text === posted.text && image === posted.image) store.set(momentDraftAtom, null);
}
