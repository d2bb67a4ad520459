import { i18n } from '@/core/i18n';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT, processImage } from '@/core/media';
import { files } from '@/platform/files';
import { revokeBrowserImageUrl, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';

/**
 * Limits for images that the user sends, so that uploads are fast and images still look sharp on a
 * phone.
 */
const IMAGE_LIMITS = { compressThresholdMB: 1, maxWidth: 1920, compressQuality: 0.5 };

/**
 * Returns a copy of an image with a limited size, and without metadata such as the location. Call
 * `revokeBrowserImageUrl` when the copy is no longer needed.
 *
 * Rejects if the file is missing or is not an image. The error's message is a translation key. If
 * the file is missing, also shows a toast, because a retry would fail, too.
 */
export async function prepareImageForUpload(image: string): Promise<MetadataFreeImageUri> {
  // Convert the path, since browsers cannot load a stored file by its path.
  const uri = files.toLoadableUri(image);
  const processed = await processImage(uri, IMAGE_LIMITS);
  if (!processed.success) {
    toast.error(i18n.t(processed.error));
    throw new Error(processed.error);
  }
  if (processed.wasCompressed) return processed.uri;
  // `processImage` does not change small images, so remove their metadata here.
  const redrawn = await copyPhotoWithoutMetadata(uri).catch((cause: unknown) => {
    throw new Error(INVALID_IMAGE_TEXT, { cause });
  });
  return redrawn.uri;
}

/** Prepares a copy of an image, passes the copy to `upload`, and then releases the copy. */
export async function prepareAndUploadImage<Result>(
  uri: string,
  upload: (preparedUri: MetadataFreeImageUri) => Promise<Result>,
): Promise<Result> {
  const preparedUri = await prepareImageForUpload(uri);
  return upload(preparedUri).finally(() => revokeBrowserImageUrl(preparedUri));
}
