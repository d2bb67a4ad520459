import { useEffect, useState } from 'react';
import { checkLocalImage } from '@/core/media';
import { i18n } from '@/core/i18n';
import { atomStore, momentDraftAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImageIfUnused } from '../store';
import {
  getDraftContent,
  isPostingMomentAtom,
  readMomentDraft,
  saveDraft,
  type MomentDraftContent,
} from '../store/momentDraft';
import { isWebUrl } from '../store/momentImages';

/**
 * Changes the saved draft. Does nothing while the draft is being posted, because the post still
 * needs the draft's image. Phones can report a last change of the text after the user has pressed
 * "post".
 */
function changeDraft(changes: Partial<MomentDraftContent>): void {
  if (!atomStore.get(isPostingMomentAtom)) saveDraft({ ...readMomentDraft(), ...changes });
}

/** Whether there is an image that can be shown. False if the file of a local image is missing. */
async function isImageAvailable(image: string | undefined): Promise<boolean> {
  if (!image) return false;
  return isWebUrl(image) || checkLocalImage(image);
}

/**
 * Checks the saved draft, which the form already shows. Removes the image if its file is missing,
 * and shows a toast that the draft was restored, unless the draft is empty.
 */
async function restoreDraft(isScreenOpen: () => boolean): Promise<void> {
  const { text, image } = readMomentDraft();
  const hasUsableImage = await isImageAvailable(image);
  if (!isScreenOpen()) return;
  // Remove the missing image only if the user has not replaced it during the check.
  const isStillInDraft = readMomentDraft().image === image;
  if (image && !hasUsableImage && isStillInDraft) changeDraft({ image: undefined });
  if (text || hasUsableImage) toast.success(i18n.t('已恢复草稿'), { duration: 2000 });
}

/**
 * Returns the saved draft of a moment, and functions that change it. While the draft is being
 * posted, these functions do nothing.
 */
export function useMomentDraft() {
  const savedDraft = useAtomValue(momentDraftAtom);
  // Drafts that contain only spaces are not saved, so keep the spaces here until the user has typed
  // more.
  const [unsavedSpaces, setUnsavedSpaces] = useState('');
  const draft = savedDraft ? getDraftContent(savedDraft) : { text: unsavedSpaces };

  const isOpen = useIsMounted();
  useEffect(() => {
    if (!atomStore.get(isPostingMomentAtom)) void restoreDraft(isOpen);
  }, [isOpen]);

  function setText(text: string): void {
    changeDraft({ text });
    setUnsavedSpaces(text.trim() ? '' : text);
  }

  function replaceImage(image: string | undefined): void {
    const oldImage = readMomentDraft().image;
    changeDraft({ image });
    const hasChanged = readMomentDraft().image !== oldImage;
    if (hasChanged) deleteMomentImageIfUnused(oldImage);
  }

  return { draft, setText, replaceImage };
}
