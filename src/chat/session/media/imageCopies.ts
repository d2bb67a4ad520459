import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';

/**
 * Returns a path in the cache directory, where the system can delete leftover copies. If the copy
 * is gone when the user retries the upload, a toast says that the image is missing.
 */
const getMessageImageCopyPath = (messageId: string): string =>
  `${files.cacheDirectory}picture-${messageId}.jpg`;

/**
 * Copies a message's image to a file that survives a reload, so that a failed upload can still be
 * retried. Resolves to the URI of the copy, or to the URI of the original image if there is no
 * space.
 */
export async function storeMessageImageCopy<Uri extends string>(
  messageId: string,
  uri: Uri,
): Promise<Uri> {
  const path = getMessageImageCopyPath(messageId);
  try {
    await files.copy(uri, path);
    // The cast is safe. If `uri` is a `MetadataFreeImageUri`, the image contains no metadata, such
    // as the location, so its copy contains no metadata either.
    return path as Uri;
  } catch (error) {
    // Use the original file, which may not survive a reload. The image can be sent now, but the
    // user may not be able to retry a failed upload after a reload.
    logger.warning('Failed to copy an image:', error);
    return uri;
  }
}

/**
 * Deletes the copy of a message's image after the image was uploaded or refused. Never rejects,
 * even if there is no copy.
 */
export const deleteMessageImageCopy = (messageId: string): Promise<void> =>
  files.delete(getMessageImageCopyPath(messageId)).catch(() => undefined);

export const IMAGE_REFUSED_TEXT = '图片包含敏感内容，请重新选择';

/** Removes a message after moderation has refused its image, and tells the user why. */
export function removeUnsafeImageMessage(
  messageId: string,
  removeMessage: (messageId: string) => void,
): void {
  removeMessage(messageId);
  void deleteMessageImageCopy(messageId);
  toast.error(i18n.t(IMAGE_REFUSED_TEXT));
}
