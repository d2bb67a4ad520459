import { checkStickerImage } from '@/ai/stickers';
import { logger } from '@/core/diagnostics';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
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
 * Returns a copy of the image without metadata such as the location. Returns a GIF as it is, since
 * a copy would lose the animation. Resolves to undefined if the file is not an image.
 */
async function copyWithoutMetadata(picked: PickedImage): Promise<MetadataFreeImageUri | undefined> {
  const { uri, mimeType } = picked;
  if (isGif(picked)) {
    const isImage = await isReadableImage(uri);
    // The cast is safe: `MetadataFreeImageUri` means that the image contains no location, and GIFs
    // contain none, because they do not come from cameras.
    return isImage ? (uri as MetadataFreeImageUri) : undefined;
  }
  const isTransparent = /png|webp/i.test(mimeType ?? uri);
  try {
    const copy = await copyPhotoWithoutMetadata(uri, { isTransparent });
    return copy.uri;
  } catch (error) {
    // The image could not be redrawn, so the file is probably not an image.
    logger.warning('Failed to redraw the image of a sticker', error);
    return undefined;
  }
}

/** Uploads an image and sends it to moderation. Never rejects. */
export async function uploadStickerImage(picked: PickedImage): Promise<StickerUploadResult> {
  let uri: MetadataFreeImageUri | undefined;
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
    if (uri && uri !== picked.uri) revokeBrowserImageUrl(uri);
  }
}
