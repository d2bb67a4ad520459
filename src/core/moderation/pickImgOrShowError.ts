import { toast } from '@/platform/toast';
import { logger } from '../diagnostics';
import { getSessionSignal } from '../events';
import { i18n } from '../i18n';
import { IMAGE_UPLOAD_TOAST, pickImg, type PickImgOptions } from './pickImg';

interface PickImgOrShowErrorOptions extends PickImgOptions {
  /** The translation key of the error message for a failed upload. */
  errorText: string;
}

/**
 * Lets the user pick an image with `pickImg`, and shows an error if this fails. Resolves to undefined
 * if there is no image to save. Never rejects.
 *
 * @example
 * const url = await pickImgOrShowError({ errorText: '更新失败，请重试' });
 * if (!url) return;
 * save(url);
 * toast.success(i18n.t('切换成功'), IMAGE_UPLOAD_TOAST);
 */
export async function pickImgOrShowError({
  errorText,
  ...options
}: PickImgOrShowErrorOptions): Promise<string | undefined> {
  const signal = getSessionSignal();
  try {
    const url = await pickImg(options);
    return url ?? undefined;
  } catch (error) {
    logger.warning('Failed to pick or upload an image', error);
    if (!signal.aborted) toast.error(i18n.t(errorText), IMAGE_UPLOAD_TOAST);
    return undefined;
  }
}
