import { hideToast, toast } from '@/platform/toast';
import { logger } from '../diagnostics';
import { getSessionSignal, throwIfAborted } from '../events';
import { i18n } from '../i18n';
import { IMAGE_UPLOAD_TOAST_OPTIONS, pickImg, type PickImgOptions } from './pickImg';

interface PickAndSaveImageOptions extends PickImgOptions {
  /** Saves the URL of the uploaded image. */
  save: (url: string) => unknown;
  /** The translation key of the toast after saving. Omit it if `save` shows its own toast. */
  successText?: string;
  /** The translation key of the toast after a failure. */
  errorText: string;
}

/**
 * Lets the user pick an image, uploads it, has it moderated, and saves its URL. A toast shows the
 * progress and the result. Never rejects.
 */
export async function pickAndSaveImage({
  save,
  successText,
  errorText,
  ...options
}: PickAndSaveImageOptions): Promise<void> {
  const session = getSessionSignal();
  try {
    const url = await pickImg(options);
    if (!url) return;
    throwIfAborted(session);
    await save(url);
    if (successText) toast.success(i18n.t(successText), IMAGE_UPLOAD_TOAST_OPTIONS);
    else hideToast(IMAGE_UPLOAD_TOAST_OPTIONS.id);
  } catch (error) {
    if (session.aborted) {
      hideToast(IMAGE_UPLOAD_TOAST_OPTIONS.id);
      return;
    }
    logger.warning('Failed to pick, upload or save an image', error);
    toast.error(i18n.t(errorText), IMAGE_UPLOAD_TOAST_OPTIONS);
  }
}
