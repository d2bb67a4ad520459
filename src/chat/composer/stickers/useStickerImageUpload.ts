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

type StickerImage =
  | { kind: 'none' }
  | { kind: 'uploading'; picked: PickedImage }
  /** The image is uploaded, and moderation has approved it. */
  | { kind: 'approved'; picked: PickedImage; file: StoredFile };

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
  const [image, setImage] = useState<StickerImage>({ kind: 'none' });
  /** Aborted when the modal closes. The modal then ignores images that were picked before. */
  const modalController = useRef<AbortController>(undefined);
  const latestPicked = useRef<PickedImage>(undefined);

  /** Lets the user pick an image. Rejects if the album cannot be opened. */
  const choose = async () => {
    modalController.current ??= new AbortController();
    const { signal } = modalController.current;

    const [picked] = await pickImages();
    if (!picked || signal.aborted) return;
    const refusalReason = getRefusalReason(picked);
    if (refusalReason) {
      showAlert(t(refusalReason));
      return;
    }

    latestPicked.current = picked;
    setImage({ kind: 'uploading', picked });
    // `uploadStickerImage` never rejects, so the state "uploading" always ends.
    const result = await uploadStickerImage(picked);
    const isReplaced = latestPicked.current !== picked;
    if (signal.aborted || isReplaced) return;
    if (result.kind === 'approved') {
      setImage({ kind: 'approved', picked, file: result.file });
    } else {
      toast.error(t(result.messageKey), STICKER_IMAGE_ERROR_TOAST);
      setImage({ kind: 'none' });
    }
  };

  return {
    previewUri: image.kind === 'none' ? undefined : image.picked.uri,
    isUploading: image.kind === 'uploading',
    /** The uploaded file. Undefined until moderation has approved it. */
    file: image.kind === 'approved' ? image.file : undefined,
    choose,
    /** Removes the image. Call this when the modal closes. */
    clear() {
      modalController.current?.abort();
      modalController.current = undefined;
      setImage({ kind: 'none' });
    },
  };
}
