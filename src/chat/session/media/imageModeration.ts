import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import type { MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import type { StoredMediaFile } from './types';

/** A translation key. */
export const IMAGE_REFUSED_TEXT = '图片包含敏感内容，请重新选择';

/**
 * Uploads an image for moderation, and resolves to the uploaded file. If moderation refuses the
 * image, shows the reason and resolves to undefined.
 */
export async function uploadAndModerateImage(
  uri: MetadataFreeImageUri,
): Promise<StoredMediaFile | undefined> {
  const { success: isApproved, file } = await checkImage(uri);
  if (isApproved) return file;
  toast.error(i18n.t(IMAGE_REFUSED_TEXT));
  return undefined;
}
