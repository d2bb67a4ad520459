import { revokeBrowserImageUrl } from '@/platform/images';
import { getSessionSignal, throwIfAborted } from '../events';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT } from '../media';
import { checkImage } from '../uploads';

/** `reason` is a translation key. */
type ImageModerationResult =
  { kind: 'approved'; url: string } | { kind: 'rejected'; reason: string };

/**
 * Uploads a copy of a picked image without its metadata, and has the copy moderated. Rejects if
 * this fails or if the session ends.
 */
export async function moderatePickedImage(pickedUri: string): Promise<ImageModerationResult> {
  const session = getSessionSignal();
  const copy = await copyPhotoWithoutMetadata(pickedUri).catch(() => undefined);
  try {
    throwIfAborted(session);
    if (!copy) return { kind: 'rejected', reason: INVALID_IMAGE_TEXT };
    const { success, imageUrl } = await checkImage(copy.uri);
    throwIfAborted(session);
    return success
      ? { kind: 'approved', url: imageUrl }
      : { kind: 'rejected', reason: '图片包含敏感内容，请重新选择' };
  } finally {
    if (copy) revokeBrowserImageUrl(copy.uri);
  }
}
