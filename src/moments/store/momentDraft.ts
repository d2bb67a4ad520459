import { atomStore, createTaskLock, momentDraftAtom } from '@/core/state';
import type { MomentDraft } from '@/model';

export interface MomentDraftContent {
  text: string;
  /** The name of a local file, or the URL of an uploaded image. */
  image?: string;
}

/**
 * Prevents the user from posting the draft a second time while it is being sent, even if the user
 * leaves the composer and returns.
 */
export const postMomentLock = createTaskLock();

/**
 * Whether the draft is being posted. While this is true, do not change the draft or delete its
 * image: the image is being uploaded, and the user needs the draft again if the post fails.
 */
export const isPostingMomentAtom = postMomentLock.isRunningAtom;

export const getDraftContent = (draft: MomentDraft | null): MomentDraftContent => ({
  text: draft?.content ?? '',
  image: draft?.image ?? undefined,
});

export const readMomentDraft = (): MomentDraftContent =>
  getDraftContent(atomStore.get(momentDraftAtom));

export const isDraftEmpty = ({ text, image }: MomentDraftContent): boolean =>
  !image && !text.trim();

/** Saves a draft, or deletes the saved draft if the new one is empty or contains only spaces. */
export const saveDraft = (content: MomentDraftContent): void =>
  atomStore.set(
    momentDraftAtom,
    isDraftEmpty(content)
      ? null
      : { content: content.text, image: content.image ?? null, visibility: 'public' },
  );

export function clearMomentDraftMatching(postedText: string): void {
  if (atomStore.get(momentDraftAtom)?.content.trim() === postedText)
    atomStore.set(momentDraftAtom, null);
}

/** Clears the draft after it was posted, unless the user has changed it in the meantime. */
export function clearPostedDraft(posted: MomentDraftContent): void {
  const { text, image } = readMomentDraft();
  if (text === posted.text && image === posted.image) atomStore.set(momentDraftAtom, null);
}
