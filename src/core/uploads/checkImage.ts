import type { MetadataFreeImageUri } from '@/platform/images';
import { apiClient } from '../api';
import { buildQiniuUrl } from './storedObjects';
import { uploadImage, type StoredFile } from './upload';

/** The id of the moderation rules for all texts and images, except stickers. */
export const DEFAULT_AUDIT_GROUP_ID = 'ombrin_v1';

/** Whether stickers are added without moderation, which is currently never the case. */
export const shouldSkipAudit = (): boolean => false;

export interface ImageCheckResult {
  /** Whether moderation has approved the image. */
  success: boolean;
  imageUrl: string;
  file: StoredFile;
}

/** Uploads an image, and asks the server to moderate it. */
export async function checkImage(uri: MetadataFreeImageUri): Promise<ImageCheckResult> {
  const { success: isUploaded, file } = await uploadImage(uri);
  if (!isUploaded) throw new Error('The storage refused the image');
  const imageUrl = buildQiniuUrl(file.key);
  const { success } = await apiClient.post<{ success: boolean }>('/v1/ai/image/check', {
    image: file,
    groupId: DEFAULT_AUDIT_GROUP_ID,
    scene: 'image',
  });
  return { success, imageUrl, file };
}
