import { atom, type PrimitiveAtom } from 'jotai';
import { useEffect, useEffectEvent, useState } from 'react';
import { checkLocalImage } from '@/core/media';
import { i18n } from '@/core/i18n';
import { store, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImage } from '../store';
import { isWebUrl } from '../store/momentImages';
import { readMomentDraft, saveDraft, type MomentDraftContent } from './momentDraft';
import { isPostingMomentAtom } from './usePostMoment';

/**
 * The content of the draft on this screen. Unlike the saved draft, it also holds texts that consist
 * only of spaces. An atom, so that it can be read after an `await`.
 */
type DraftContentAtom = PrimitiveAtom<MomentDraftContent>;

/**
 * Updates the draft when the sending of a post has ended. Needed if the screen was opened while the
 * post was being sent, because it then still shows the text of that post.
 */
function useReloadAfterPost(contentAtom: DraftContentAtom, wasOpenedDuringPost: boolean): void {
  useEffect(() => {
    if (!wasOpenedDuringPost) return undefined;
    return store.sub(isPostingMomentAtom, () => {
      const hasEnded = !store.get(isPostingMomentAtom);
      if (hasEnded) store.set(contentAtom, readMomentDraft());
    });
  }, [contentAtom, wasOpenedDuringPost]);
}

/**
 * When the screen opens with a saved draft, shows a toast that the draft was restored. Calls
 * `removeImage` if the file of the draft's image no longer exists.
 */
function useRestoredDraftCheck(
  contentAtom: DraftContentAtom,
  isEnabled: boolean,
  removeImage: () => void,
): void {
  const isOpen = useIsMounted();

  /** Resolves to whether the image can be used. If its file is missing, removes the image. */
  async function checkImage(image: string): Promise<boolean> {
    if (isWebUrl(image)) return true;
    const exists = await checkLocalImage(image);
    // The user may have replaced the image in the meantime.
    const isStillUsed = isOpen() && store.get(contentAtom).image === image;
    if (!exists && isStillUsed) removeImage();
    return exists;
  }

  const checkRestoredDraft = useEffectEvent(async () => {
    const { text, image } = store.get(contentAtom);
    const hasImage = image ? await checkImage(image) : false;
    if (text || hasImage) toast.success(i18n.t('已恢复草稿'), { duration: 2000 });
  });
  useEffect(() => {
    if (isEnabled) void checkRestoredDraft();
  }, [isEnabled]);
}

/** Holds the draft of a moment, and saves the draft after each change. */
export function useMomentDraft() {
  const [contentAtom] = useState((): DraftContentAtom => atom(readMomentDraft()));
  const content = useAtomValue(contentAtom);

  /** Changes a part of the draft, and saves it. */
  function change(changes: Partial<MomentDraftContent>): void {
    const newContent = { ...store.get(contentAtom), ...changes };
    store.set(contentAtom, newContent);
    saveDraft(newContent);
  }

  /** Replaces or removes the image of the draft, and deletes the file of the old image. */
  function replaceImage(image: string | undefined): void {
    const oldImage = store.get(contentAtom).image;
    change({ image });
    deleteMomentImage(oldImage);
  }

  const [wasOpenedDuringPost] = useState(() => store.get(isPostingMomentAtom));
  useReloadAfterPost(contentAtom, wasOpenedDuringPost);
  useRestoredDraftCheck(contentAtom, !wasOpenedDuringPost, () => change({ image: undefined }));

  return { content, setText: (text: string) => change({ text }), replaceImage };
}
