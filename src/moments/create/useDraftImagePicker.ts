import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  copyPhotoWithoutMetadata,
  INVALID_IMAGE_TEXT,
  canAiReadImage,
  isReadableImage,
  saveToLocalFile,
} from '@/core/media';
import { atomStore } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages, revokeBrowserImageUrl, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStaleImageChoiceCheck } from '@/ui/kit/useStaleImageChoiceCheck';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImageIfUnused } from '../store';
import { isPostingMomentAtom } from '../store/momentDraft';

/**
 * Redraws a photo to remove metadata such as the location, and saves the result in the app's files.
 * Resolves to the name of the new file.
 */
async function savePhotoWithoutMetadata(uri: string): Promise<string> {
  const photo = await copyPhotoWithoutMetadata(uri);
  try {
    return await saveToLocalFile(photo.uri);
  } finally {
    revokeBrowserImageUrl(photo.uri);
  }
}

/**
 * Lets the user choose an image for a moment. `onChoose` receives the name of a local copy. The
 * image is ignored if the user has left the screen or pressed "post" in the meantime.
 */
export function useDraftImagePicker(onChoose: (image: string) => void) {
  const { t } = useTranslation();
  const isOpen = useIsMounted();
  const recordChoice = useStaleImageChoiceCheck();
  // The number of chosen images that are still being saved. In browsers, the user can choose a
  // second image in the meantime.
  const [imagesInProgress, setImagesInProgress] = useState(0);

  // Whether a picked image may still be added to the draft. Images can arrive late, for example
  // because an iPhone first downloads them from iCloud. By then, the user may have left the screen
  // or pressed "post".
  const canChangeImage = (): boolean => isOpen() && !atomStore.get(isPostingMomentAtom);

  async function addImage(picked: PickedImage): Promise<void> {
    const choice = recordChoice();
    setImagesInProgress((count) => count + 1);
    try {
      const isReadable = await isReadableImage(picked.uri);
      if (!isReadable) {
        toast.error(t(INVALID_IMAGE_TEXT));
        return;
      }
      const image = await savePhotoWithoutMetadata(picked.uri);
      const canShow = canChangeImage() && choice.startShowing();
      if (canShow) onChoose(image);
      else deleteMomentImageIfUnused(image);
    } finally {
      setImagesInProgress((count) => count - 1);
    }
  }

  /** Never rejects: shows a message if the image cannot be used. */
  async function chooseImage(): Promise<void> {
    try {
      const [picked] = await pickImages();
      if (!picked || !canChangeImage()) return;
      if (canAiReadImage(picked)) await addImage(picked);
      else showAlert(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
    } catch (error) {
      logger.error('select moment image error', error);
      showErrorToast(error, t('图片处理失败，请重试'));
    }
  }

  return {
    isAddingImage: imagesInProgress > 0,
    chooseImage,
  };
}
