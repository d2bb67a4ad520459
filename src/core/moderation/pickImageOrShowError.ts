import { toast } from '@/platform/toast';
import { logger } from '../diagnostics';
import { getSessionSignal } from '../events';
import { i18n } from '../i18n';
import { IMAGE_UPLOAD_TOAST_OPTIONS, pickImg, type PickImgOptions } from './pickImg';

interface PickAndUploadImageOptions extends PickImgOptions {
  /** The translation key of the error message for a failed upload. */
  errorText: string;
}

/**
 * Like `pickImg`, but shows errors instead of rejecting. Resolves to undefined if there is no image
 * to save.
 *
 * @example
 * const url = await pickImageOrShowError({ errorText: '更新失败，请重试' });
 * if (!url) return;
 * save(url);
 * toast.success(i18n.t('切换成功'), IMAGE_UPLOAD_TOAST_OPTIONS);
 */
export async function pickImageOrShowError({
  errorText,
  ...options
}: PickAndUploadImageOptions): Promise<string | undefined> {
  const signal = getSessionSignal();
  try {
    const url = await pickImg(options);
    return url ?? undefined;
  } catch (error) {
    logger.warning('Failed to pick or upload an image', error);
    if (!signal.aborted) toast.error(i18n.t(errorText), IMAGE_UPLOAD_TOAST_OPTIONS);
    return undefined;
  }
}
