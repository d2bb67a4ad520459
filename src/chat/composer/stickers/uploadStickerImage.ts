import { checkStickerImage } from '@/ai/stickers';
import { logger } from '@/core/diagnostics';
import {
  copyPhotoWithoutMetadata,
  getExtension,
  INVALID_IMAGE_TEXT,
  isReadableImage,
} from '@/core/media';
import { uploadImage, type StoredFile } from '@/core/uploads';
import {
  revokeBrowserImageUrl,
  type MetadataFreeImageUri,
  type PickedImage,
} from '@/platform/images';
import { isGif } from './stickerFile';

type StickerUploadResult =
  | { kind: 'approved'; file: StoredFile }
  /** `messageKey` is the translation key of the reason. */
  | { kind: 'refused'; messageKey: string };

/**
 * Redraws an image to remove camera metadata such as the location, and returns the new URI. Returns
 * the URI of a GIF unchanged, because redrawing would remove the animation.
 */
async function removeCameraMetadata(picked: PickedImage): Promise<MetadataFreeImageUri> {
  const { uri, mimeType } = picked;
  // The cast is safe: cameras store metadata as EXIF, which the GIF format does not support.
  if (isGif(picked)) return uri as MetadataFreeImageUri;
  const shouldKeepTransparency = /png|webp/i.test(mimeType ?? getExtension(uri));
  const copy = await copyPhotoWithoutMetadata(uri, { shouldKeepTransparency });
  return copy.uri;
}

/** Uploads an image and sends it to moderation. Never rejects. */
export async function uploadStickerImage(picked: PickedImage): Promise<StickerUploadResult> {
  let uri: MetadataFreeImageUri | undefined;
  try {
    const isImage = await isReadableImage(picked.uri);
    if (!isImage) return { kind: 'refused', messageKey: INVALID_IMAGE_TEXT };
    uri = await removeCameraMetadata(picked);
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
    if (uri && uri !== picked.uri) revokeBrowserImageUrl(uri);
  }
}
