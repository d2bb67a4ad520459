import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  checkLocalImage,
  INVALID_IMAGE_TEXT,
  isAllowedUnderstandImage,
  isReadableImage,
  sanitizePhoto,
} from '@/core/media';
import { store } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImage, saveMomentImage } from '../store';
import { isWebUrl } from '../store/momentImages';
import { readMomentDraft, saveDraft, type MomentDraftContent } from './momentDraft';
import { isPostingMomentAtom } from './usePosting';

/**
 * Redraws a photo and saves the result in the app's files. Resolves to the name of the new file.
 */
async function copyPhoto(uri: string): Promise<string> {
  const photo = await sanitizePhoto(uri);
  try {
    return await saveMomentImage(photo.uri);
  } finally {
    releaseImage(photo.uri);
  }
}

/** Holds the draft of a moment, and saves the draft after each change. */
export function useMomentDraft() {
  const { t } = useTranslation();
  const isOpen = useIsMounted();
  const [content, setContent] = useState(readMomentDraft);
  const [isAddingImage, setIsAddingImage] = useState(false);
  // A ref, because a function that has waited for an image needs the current content, not the
  // content from when the function was called.
  const latestContent = useRef(content);

  /** Shows the given content without saving it. */
  const showContent = useCallback((newContent: MomentDraftContent) => {
    latestContent.current = newContent;
    setContent(newContent);
  }, []);

  /** Changes a part of the draft, and saves it. */
  function change(changes: Partial<MomentDraftContent>): void {
    showContent({ ...latestContent.current, ...changes });
    saveDraft(latestContent.current);
  }

  /** Replaces or removes the image of the draft, and deletes the file of the old image. */
  function replaceImage(image: string | undefined): void {
    const oldImage = latestContent.current.image;
    change({ image });
    deleteMomentImage(oldImage);
  }

  // The screen may open while the draft is still being posted. When the post has succeeded, the
  // draft is cleared. Update this screen then, so that it does not show the posted text any more.
  const [wasOpenedDuringPost] = useState(() => store.get(isPostingMomentAtom));
  useEffect(() => {
    if (!wasOpenedDuringPost) return undefined;
    return store.sub(isPostingMomentAtom, () => showContent(readMomentDraft()));
  }, [wasOpenedDuringPost, showContent]);

  /**
   * Shows a toast that the draft was restored. Removes the draft's image if the file no longer
   * exists.
   */
  async function showDraftRestoredToast({ text, image }: MomentDraftContent): Promise<void> {
    if (image && !isWebUrl(image)) {
      const exists = await checkLocalImage(image);
      const isStillUsed = isOpen() && latestContent.current.image === image;
      if (!exists && isStillUsed) change({ image: undefined });
      if (!exists && !text) return;
    }
    toast.success(t('已恢复草稿'), { duration: 2000 });
  }
  useEffect(() => {
    const draft = latestContent.current;
    const hasDraft = Boolean(draft.text || draft.image);
    if (hasDraft && !wasOpenedDuringPost) void showDraftRestoredToast(draft);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Run once, when the screen opens.
  }, []);

  /** Lets the user choose an image. Never rejects: shows a message if the image cannot be used. */
  async function chooseImage(): Promise<void> {
    try {
      const [picked] = await pickImages();
      if (!picked || !isOpen()) return;
      if (!isAllowedUnderstandImage(picked)) {
        showAlert(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
        return;
      }
      setIsAddingImage(true);
      const isReadable = await isReadableImage(picked.uri);
      if (!isReadable) {
        toast.error(t(INVALID_IMAGE_TEXT));
        return;
      }
      const image = await copyPhoto(picked.uri);
      if (isOpen()) replaceImage(image);
      else deleteMomentImage(image);
    } catch (error) {
      logger.error('select moment image error', error);
      showErrorToast(error, t('图片处理失败，请重试'));
    } finally {
      setIsAddingImage(false);
    }
  }

  return {
    content,
    /** Whether a chosen image is still being processed. */
    isAddingImage,
    setText: (text: string) => change({ text }),
    chooseImage,
    removeImage: () => replaceImage(undefined),
  };
}
