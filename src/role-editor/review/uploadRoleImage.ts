import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import type { MetadataFreeImageUri } from '@/platform/images';

export type RoleImageUploadResult =
  | { kind: 'accepted'; url: string }
  /** The server's moderation has refused the image. */
  | { kind: 'refused' }
  | { kind: 'failed' };

/** Uploads an image, which the server then checks. Logs errors, and never rejects. */
export async function uploadRoleImage(
  uri: MetadataFreeImageUri,
  logText: string,
): Promise<RoleImageUploadResult> {
  try {
    const { success, imageUrl } = await checkImage(uri);
    return success && imageUrl ? { kind: 'accepted', url: imageUrl } : { kind: 'refused' };
  } catch (error) {
    logger.warning(logText, error);
    return { kind: 'failed' };
  }
}
