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

/** Returns the translation key of the reason why an image cannot be a sticker, if there is one. */
function getRefusalReason(picked: PickedImage): string | undefined {
  if (!isAllowedSticker(picked)) return '仅支持 PNG、JPEG、WEBP、HEIC、HEIF、GIF 格式的图片';
  const isTooLarge = picked.fileSize !== undefined && picked.fileSize >= SIZE_LIMIT_BYTES;
  return isTooLarge ? '图片太大啦，请选择更小的图片' : undefined;
}

/**
 * Lets the user pick an image for a new sticker, and uploads the image. Shows the user why an image
 * was refused or could not be uploaded.
 */
export function useStickerImageUpload() {
  const { t } = useTranslation();
  const [image, setImage] = useState(NO_IMAGE);
  /** Increases when the modal closes. An image that was picked before that is then ignored. */
  const closeCount = useRef(0);

  /** Lets the user pick an image. Rejects if the album cannot be opened. */
  const choose = async () => {
    const closeCountAtStart = closeCount.current;
    const isModalClosed = () => closeCount.current !== closeCountAtStart;

    const [picked] = await pickImages();
    if (!picked || isModalClosed()) return;
    const refusalReason = getRefusalReason(picked);
    if (refusalReason) {
      showAlert(t(refusalReason));
      return;
    }

    setImage({ previewUri: picked.uri, isUploading: true });
    // `uploadStickerImage` never rejects, so `isUploading` always ends.
    const result = await uploadStickerImage(picked);
    if (isModalClosed()) return;
    if (result.kind === 'refused') toast.error(t(result.messageKey), STICKER_IMAGE_ERROR_TOAST);
    setImage((current) => {
      const isReplaced = current.previewUri !== picked.uri;
      if (isReplaced) return current;
      return result.kind === 'approved'
        ? { previewUri: picked.uri, isUploading: false, file: result.file }
        : NO_IMAGE;
    });
  };

  return {
    ...image,
    choose,
    /** Removes the image. Call this when the modal closes. */
    clear() {
      closeCount.current += 1;
      setImage(NO_IMAGE);
    },
  };
}
