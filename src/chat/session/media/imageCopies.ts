import { logger } from '@/core/diagnostics';
import { files } from '@/platform/files';
import { revokeBrowserImageUrl, type MetadataFreeImageUri } from '@/platform/images';
import type { ChatController } from '../ChatController';
import { prepareImageForUpload } from './prepareImageForUpload';
import { updateRecognitionMessage } from './updateRecognitionMessage';

/**
 * Returns a path in the cache directory, where the system can delete leftover copies. If the copy
 * is gone when the user retries the upload, a toast says that the image is missing.
 */
const getMessageImageCopyPath = (messageId: string): string =>
  `${files.cacheDirectory}picture-${messageId}.jpg`;

/**
 * Prepares the picked image of a new message for the upload, and stores the prepared image on this
 * device. Resolves to its URI. Rejects if `picked` is not an image.
 */
export async function prepareAndStoreImage(
  chat: ChatController,
  messageId: string,
  picked: string,
): Promise<MetadataFreeImageUri> {
  // The preparation takes a moment, so first store the picked image. If the app closes meanwhile,
  // the user can still retry.
  await storeMessageImage(chat, messageId, picked);
  const prepared = await prepareImageForUpload(picked);
  const stored = await storeMessageImage(chat, messageId, prepared);
  // Release `prepared`, unless the message uses it because there was no space for a copy.
  if (stored !== prepared) revokeBrowserImageUrl(prepared);
  return stored;
}

/**
 * Copies an image to a file that survives a reload, so that a failed upload can still be retried.
 * Resolves to the copy's URI, or to `image` if there is no space for a copy.
 */
async function storeMessageImage<Uri extends string>(
  chat: ChatController,
  messageId: string,
  image: Uri,
): Promise<Uri> {
  let imageUri = image;
  try {
    const copyPath = getMessageImageCopyPath(messageId);
    await files.copy(image, copyPath);
    // The cast is safe: the copy of a metadata-free image contains no metadata either.
    imageUri = copyPath as Uri;
  } catch (error) {
    // The original file may not survive a reload. The image can be sent now, but the user may not
    // be able to retry a failed upload after a reload.
    logger.warning('Failed to copy an image:', error);
  }
  await updateRecognitionMessage(chat, messageId, { imageUri });
  return imageUri;
}

/**
 * Deletes the copy of a message's image after the image was uploaded or refused. Never rejects,
 * even if there is no copy.
 */
export const deleteMessageImageCopy = (messageId: string): Promise<void> =>
  files.delete(getMessageImageCopyPath(messageId)).catch(() => undefined);
