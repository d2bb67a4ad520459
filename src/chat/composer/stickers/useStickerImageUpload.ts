import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { StoredFile } from '@/core/uploads';
import { showAlert } from '@/platform/alert';
import { pickImages, type PickedImage } from '@/platform/images';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { isAllowedSticker } from './stickerFile';
import { uploadStickerImage } from './uploadStickerImage';

const SIZE_LIMIT_BYTES = 2 * 1024 * 1024;

export const STICKER_IMAGE_ERROR_TOAST = {
  id: 'sticker-image-error',
  providerKey: MODAL_TOAST_PROVIDER_KEY,
};

interface NewStickerImage {
  previewUri?: string;
  isUploading: boolean;
  /** The uploaded file. Undefined until moderation has approved it. */
  file?: StoredFile;
}

const NO_IMAGE: NewStickerImage = { isUploading: false };

/**
 * Lets the user pick an image for a new sticker, and uploads the image. Shows the user why an image
 * was refused or could not be uploaded.
 */
export function useStickerImageUpload() {
  const { t } = useTranslation();
  const [image, setImage] = useState(NO_IMAGE);
  /**
   * Belongs to the image that was picked last. Aborted when the user picks another image or closes
   * the modal, so that the result of the old upload is ignored.
   */
  const latestSelection = useRef(new AbortController());

  /**
   * Makes the app ignore the upload of the previous image. Returns the signal for the upload of the
   * next image.
   */
  const beginSelection = (): AbortSignal => {
    latestSelection.current.abort();
    latestSelection.current = new AbortController();
    return latestSelection.current.signal;
  };

  /** Removes the image. Call this when the modal closes. */
  const clear = () => {
    beginSelection();
    setImage(NO_IMAGE);
  };

  const upload = async (picked: PickedImage) => {
    const signal = beginSelection();
    setImage({ previewUri: picked.uri, isUploading: true });
    // `uploadStickerImage` never rejects, so `isUploading` always ends.
    const result = await uploadStickerImage(picked);
    if (signal.aborted) return;
    if (result.kind === 'approved') {
      setImage({ previewUri: picked.uri, isUploading: false, file: result.file });
    } else {
      toast.error(t(result.messageKey), STICKER_IMAGE_ERROR_TOAST);
      clear();
    }
  };

  /** Rejects if the album cannot be opened. The caller reports this failure. */
  const choose = async () => {
    // Do not call `beginSelection` yet, because it discards the upload of the previous image. If
    // the user closes the album without picking an image, the previous image must stay.
    const { signal } = latestSelection.current;
    const [picked] = await pickImages();
    if (!picked || signal.aborted) return;
    if (!isAllowedSticker(picked)) {
      showAlert(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF、GIF 格式的图片'));
    } else if (picked.fileSize && picked.fileSize >= SIZE_LIMIT_BYTES) {
      showAlert(t('图片太大啦，请选择更小的图片'));
    } else {
      await upload(picked);
    }
  };

  return { ...image, choose, clear };
}
