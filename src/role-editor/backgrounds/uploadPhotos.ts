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
  | { kind: 'unreadable' };

async function uploadPhoto(uri: string): Promise<PhotoUploadResult> {
  const isLarge = await isPhotoTooLarge({ uri });
  if (isLarge) return { kind: 'tooLarge' };
  // Redraw the photo to remove its metadata, such as the place where it was taken.
  const photo = await copyPhotoWithoutMetadata(uri).catch(() => undefined);
  if (!photo) return { kind: 'unreadable' };
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    return success && imageUrl ? { kind: 'accepted', url: imageUrl } : { kind: 'refused' };
  } finally {
    revokeBrowserImageUrl(photo.uri);
  }
}

/**
 * Uploads photos one after another. Resolves to a result for each photo, and rejects if a request
 * fails.
 */
export async function uploadPhotos(uris: string[]): Promise<PhotoUploadResult[]> {
  const uploads: PhotoUploadResult[] = [];
  for (const uri of uris) uploads.push(await uploadPhoto(uri));
  return uploads;
}
