import { useFocusEffect } from 'expo-router';
import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { checkLocalImage } from '@/core/media';
import { i18n } from '@/core/i18n';
import { atomStore, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImageIfUnused } from '../store';
import {
  isPostingMomentAtom,
  readMomentDraft,
  saveDraft,
  type MomentDraftContent,
} from '../store/momentDraft';
import { isWebUrl } from '../store/momentImages';

/**
 * A copy of the saved draft for the screen. The two differ only after the draft was posted: posting
 * deletes the saved draft, but the screen must show the text until it has closed.
 */
type MomentDraftContentAtom = PrimitiveAtom<MomentDraftContent>;

/** Whether there is an image that can be shown. False if the file of a local image is missing. */
async function isImageAvailable(image: string | undefined): Promise<boolean> {
  if (!image) return false;
  return isWebUrl(image) || checkLocalImage(image);
}

/**
 * Calls `onEnd` once when no moment is being posted any more, or immediately if that is already the
 * case. Returns a function that stops waiting.
 */
function subscribeToPostingEnd(onEnd: () => void): () => void {
  const finishIfEnded = () => {
    if (atomStore.get(isPostingMomentAtom)) return;
    unsubscribe();
    onEnd();
  };
  const unsubscribe = atomStore.sub(isPostingMomentAtom, finishIfEnded);
  finishIfEnded();
  return unsubscribe;
}

/** Returns the draft of a moment for the screen, and functions that change and save the draft. */
export function useMomentDraft() {
  // Use an atom instead of React state, so that functions can read the newest value after an `await`.
  const [momentDraftContentAtom] = useState((): MomentDraftContentAtom => atom(readMomentDraft()));
  const content = useAtomValue(momentDraftContentAtom);
  const isOpen = useIsMounted();

  /**
   * Changes a part of the draft. Starts from the saved draft, because the screen may still show a
   * text that was just posted.
   */
  function change(changes: Partial<MomentDraftContent>): void {
    const newContent = { ...readMomentDraft(), ...changes };
    atomStore.set(momentDraftContentAtom, newContent);
    saveDraft(newContent);
  }

  /** Does nothing while the moment is being posted, because the post still needs the image. */
  function replaceImage(image: string | undefined): void {
    if (atomStore.get(isPostingMomentAtom)) return;
    const oldImage = readMomentDraft().image;
    change({ image });
    deleteMomentImageIfUnused(oldImage);
  }

  /**
   * Removes the image from the saved draft if the image's file is missing. Then shows a toast that
   * the draft was restored, unless the draft is empty.
   */
  const restoreDraft = useEffectEvent(async (): Promise<void> => {
    const { text, image } = atomStore.get(momentDraftContentAtom);
    const hasUsableImage = await isImageAvailable(image);
    if (!isOpen()) return;
    // Remove the missing image only if the user has not replaced it during the check.
    const isStillInDraft = atomStore.get(momentDraftContentAtom).image === image;
    if (image && !hasUsableImage && isStillInDraft) change({ image: undefined });
    if (text || hasUsableImage) toast.success(i18n.t('已恢复草稿'), { duration: 2000 });
  });

  const [wasOpenedDuringPost] = useState(() => atomStore.get(isPostingMomentAtom));
  useEffect(() => {
    if (!wasOpenedDuringPost) void restoreDraft();
  }, [wasOpenedDuringPost]);

  // Read the saved draft again whenever the user returns to this screen, because the draft may have
  // been posted in the meantime. If the draft is still being posted, wait until that has finished.
  useFocusEffect(
    useCallback(
      () => subscribeToPostingEnd(() => atomStore.set(momentDraftContentAtom, readMomentDraft())),
      [momentDraftContentAtom],
    ),
  );

  /**
   * Does nothing while the moment is being posted, because phones can report a last change of the
   * text after the user has pressed "post".
   */
  function setText(text: string): void {
    if (!atomStore.get(isPostingMomentAtom)) change({ text });
  }

  return { content, setText, replaceImage };
}
