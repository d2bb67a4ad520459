import type { DrawnPicture } from '@/platform/images';
import { apiClient } from '../api';
import { buildQiniuUrl } from './storedObjects';
import { uploadImage, type StoredFile } from './upload';

/** The group whose rules every moderation request is held to. */
export const DEFAULT_AUDIT_GROUP_ID = 'ombrin_v1';

/** No check is ever left out. */
export const shouldSkipAudit = (): boolean => false;

export interface CheckedImage {
  /** False when the picture must not be used; it stays uploaded either way. */
  success: boolean;
  imageUrl: string;
  file: StoredFile;
}

/** Uploads a picture and has it moderated. */
export async function checkImage(uri: DrawnPicture): Promise<CheckedImage> {
  const { file } = await uploadImage(uri);
  const imageUrl = buildQiniuUrl(file.key);
  const { success } = await apiClient.post<{ success: boolean }>('/v1/ai/image/check', {
    image: file,
    groupId: DEFAULT_AUDIT_GROUP_ID,
    scene: 'image',
  });
  return { success, imageUrl, file };
}
