import { copyPhotoWithoutMetadata, getAssetFileBytes } from '@/core/media';
import { revokeBrowserImageUrl } from '@/platform/images';
import { uploadRoleImage, type RoleImageUploadResult } from '../review/uploadRoleImage';

/** Files of this size or larger are refused. */
const PHOTO_SIZE_LIMIT_BYTES = 5 * 1024 * 1024;

/** Whether a photo is too large to upload. False if the size of its file is unknown. */
export async function isPhotoTooLarge(photo: { uri: string; fileSize?: number }): Promise<boolean> {
  const fileSizeBytes = await getAssetFileBytes(photo);
  return (fileSizeBytes ?? 0) >= PHOTO_SIZE_LIMIT_BYTES;
}

export type PhotoUploadResult =
  | RoleImageUploadResult
  | { kind: 'tooLarge' }
  /** The file is not an image. */
  | { kind: 'unreadable' };

async function uploadPhoto(uri: string): Promise<PhotoUploadResult> {
  const isLarge = await isPhotoTooLarge({ uri });
  if (isLarge) return { kind: 'tooLarge' };
  // Redraw the photo to remove its metadata, such as the place where it was taken. This fails if
  // the file is not an image.
  const copy = await copyPhotoWithoutMetadata(uri).catch(() => undefined);
  if (!copy) return { kind: 'unreadable' };
  const result = await uploadRoleImage(copy.uri, 'Failed to check role background images:');
  // Browsers keep the copy until its URL is revoked. Phones delete temporary files themselves.
  revokeBrowserImageUrl(copy.uri);
  return result;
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
