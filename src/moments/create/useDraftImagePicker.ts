import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  INVALID_IMAGE_TEXT,
  isAllowedUnderstandImage,
  isReadableImage,
  sanitizePhoto,
} from '@/core/media';
import { showAlert } from '@/platform/alert';
import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { deleteMomentImage, saveMomentImage } from '../store';

/**
 * Redraws a photo to remove metadata such as the location, and saves the result in the app's files.
 * Resolves to the name of the new file.
 */
async function saveRedrawnPhoto(uri: string): Promise<string> {
  const photo = await sanitizePhoto(uri);
  try {
    return await saveMomentImage(photo.uri);
  } finally {
    releaseImage(photo.uri);
  }
}

/**
 * Lets the user choose an image for a moment. `onChoose` receives the name of a local copy, unless
 * the user has left the screen in the meantime.
 */
export function useDraftImagePicker(onChoose: (image: string) => void) {
  const { t } = useTranslation();
  const isOpen = useIsMounted();
  const [isAddingImage, setIsAddingImage] = useState(false);

  /** Never rejects: shows a message if the image cannot be used. */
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
      const image = await saveRedrawnPhoto(picked.uri);
      if (isOpen()) onChoose(image);
      else deleteMomentImage(image);
    } catch (error) {
      logger.error('select moment image error', error);
      showErrorToast(error, t('图片处理失败，请重试'));
    } finally {
      setIsAddingImage(false);
    }
  }

  return {
    /** Whether a chosen image is still being processed. */
    isAddingImage,
    chooseImage,
  };
}
