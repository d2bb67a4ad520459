import { logger } from '@/core/diagnostics';
import { copyPhotoWithoutMetadata, getAssetFileBytes } from '@/core/media';
import { checkImage } from '@/core/uploads';
import { revokeBrowserImageUrl } from '@/platform/images';

/** Files of this size or larger are refused. */
const PHOTO_SIZE_LIMIT_BYTES = 5 * 1024 * 1024;

/** Whether a photo is too large to upload. False if the size of its file is unknown. */
export async function isPhotoTooLarge(photo: { uri: string; fileSize?: number }): Promise<boolean> {
  const fileSizeBytes = await getAssetFileBytes(photo);
  return (fileSizeBytes ?? 0) >= PHOTO_SIZE_LIMIT_BYTES;
}

export type PhotoUploadResult =
  | { kind: 'accepted'; url: string }
  /** The server's moderation has refused the photo. */
  | { kind: 'refused' }
  | { kind: 'tooLarge' }
  /** The file is not an image. */
  | { kind: 'unreadable' }
  | { kind: 'failed' };

async function uploadPhoto(uri: string): Promise<PhotoUploadResult> {
  const isLarge = await isPhotoTooLarge({ uri });
  if (isLarge) return { kind: 'tooLarge' };
  // Redraw the photo to remove its metadata, such as the place where it was taken. This fails if
  // the file is not an image.
  const copy = await copyPhotoWithoutMetadata(uri).catch(() => undefined);
  if (!copy) return { kind: 'unreadable' };
  try {
    const { success, imageUrl } = await checkImage(copy.uri);
    return success && imageUrl ? { kind: 'accepted', url: imageUrl } : { kind: 'refused' };
  } catch (error) {
    logger.warning('Failed to check role background images:', error);
    return { kind: 'failed' };
  } finally {
    // Browsers keep the copy until its URL is revoked. Phones delete temporary files themselves.
    revokeBrowserImageUrl(copy.uri);
  }
}

/**
 * Uploads photos one after another, and resolves to their results. Never rejects. After a failed
 * request, skips the remaining photos, which would probably fail as well.
 */
export async function uploadPhotos(uris: string[]): Promise<PhotoUploadResult[]> {
  const results: PhotoUploadResult[] = [];
  for (const uri of uris) {
    const result = await uploadPhoto(uri);
    results.push(result);
    if (result.kind === 'failed') break;
  }
  return results;
}
