import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { checkStickerImage } from '@/ai/stickers';
import { logger } from '@/core/diagnostics';
import { INVALID_IMAGE_TEXT, isReadableImage, sanitizePhoto } from '@/core/media';
import { uploadImage, type StoredFile } from '@/core/uploads';
import { showAlert } from '@/platform/alert';
import {
  pickImages,
  releaseImage,
  type PickedImage,
  type RedrawnImageUri,
} from '@/platform/images';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { isAllowedSticker, isGif } from './stickerFile';

/** The size limit of image files. Larger images are refused. */
const SIZE_LIMIT_BYTES = 2 * 1024 * 1024;

export const IMAGE_ERROR_TOAST = {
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

type UploadResult =
  | { kind: 'approved'; file: StoredFile }
  /** `messageKey` is the translation key of the reason. */
  | { kind: 'refused'; messageKey: string };

/**
 * Returns a copy of the image without metadata such as the location. Returns a GIF as it is, since
 * a copy would lose the animation. Resolves to undefined if the file is not an image.
 */
async function copyWithoutMetadata(picked: PickedImage): Promise<RedrawnImageUri | undefined> {
  const { uri, mimeType } = picked;
  if (isGif(picked)) {
    const isImage = await isReadableImage(uri);
    // The cast is safe: `RedrawnImageUri` means that the image contains no location, and GIFs
    // contain none, because they do not come from cameras.
    return isImage ? (uri as RedrawnImageUri) : undefined;
  }
  const isTransparent = /png|webp/i.test(mimeType ?? uri);
  try {
    const copy = await sanitizePhoto(uri, { isTransparent });
    return copy.uri;
  } catch (error) {
    // The image could not be redrawn, so the file is probably not an image.
    logger.warning('Failed to redraw the image of a sticker', error);
    return undefined;
  }
}

/** Uploads an image and sends it to moderation. Never rejects. */
async function uploadStickerImage(picked: PickedImage): Promise<UploadResult> {
  let uri: RedrawnImageUri | undefined;
  try {
    uri = await copyWithoutMetadata(picked);
    if (!uri) return { kind: 'refused', messageKey: INVALID_IMAGE_TEXT };
    const upload = await uploadImage(uri);
    if (!upload.success) return { kind: 'refused', messageKey: '图片上传失败，请重试' };
    const check = await checkStickerImage(upload.file.key);
    return check.success
      ? { kind: 'approved', file: upload.file }
      : { kind: 'refused', messageKey: '图片包含敏感内容，请重新选择' };
  } catch (error) {
    logger.warning('Failed to upload the image of a sticker', error);
    return { kind: 'refused', messageKey: '图片上传失败，请重试' };
  } finally {
    if (uri && uri !== picked.uri) releaseImage(uri);
  }
}

/**
 * Lets the user pick an image for a new sticker, and uploads the image. Shows the user why an image
 * was refused or could not be uploaded.
 */
export function useStickerImage() {
  const { t } = useTranslation();
  const [image, setImage] = useState(NO_IMAGE);
  /** Aborted when the user picks another image or closes the modal. */
  const selection = useRef(new AbortController());

  const abortSelection = () => {
    selection.current.abort();
    selection.current = new AbortController();
  };

  const clear = () => {
    abortSelection();
    setImage(NO_IMAGE);
  };

  const upload = async (picked: PickedImage) => {
    abortSelection();
    const { signal } = selection.current;
    setImage({ previewUri: picked.uri, isUploading: true });
    const result = await uploadStickerImage(picked);
    if (signal.aborted) return;
    if (result.kind === 'approved') {
      setImage({ previewUri: picked.uri, isUploading: false, file: result.file });
    } else {
      toast.error(t(result.messageKey), IMAGE_ERROR_TOAST);
      clear();
    }
  };

  /** Rejects if the album cannot be opened. The caller reports this failure. */
  const choose = async () => {
    const { signal } = selection.current;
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
