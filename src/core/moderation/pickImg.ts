import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { getSessionSignal, rejectIfAborted } from '../events';
import { i18n } from '../i18n';
import { moderatePickedImage } from './moderatePickedImage';

/** The toast that shows the progress and the result of an image's upload. */
export const IMAGE_UPLOAD_TOAST_OPTIONS = { id: 'checkImage' };

export interface PickImgOptions {
  /**
   * The aspect ratio of the crop, such as [1, 1] for a square. Users can crop the image only on
   * Android. On other platforms, the image can have any shape.
   */
  aspect?: [number, number];
  /**
   * What the image is for, such as one role's background. A new image replaces an earlier one with
   * the same purpose, even if the earlier one is still being uploaded.
   */
  purpose?: string;
}

/** The most recently picked image for each purpose, such as the user's avatar. */
const latestImages = new Map<string, PickedImage>();

/**
 * Lets the user pick an image, uploads it and has it moderated. Use `pickAndSaveImage` instead,
 * which also handles errors and replaces the "loading" toast that stays after a success.
 *
 * - Resolves to the URL of an approved image.
 * - Resolves to null if the image was rejected. A toast then shows the reason.
 * - Resolves to undefined if the user has cancelled, or has picked a newer image with the same
 *   purpose.
 * - Rejects if picking or uploading fails.
 */
export async function pickImg({ aspect, purpose }: PickImgOptions = {}): Promise<
  string | null | undefined
> {
  const session = getSessionSignal();
  // On iPhones, do not offer to crop the image, because the picker would encode the cropped image
  // again. The copy that is uploaded is also encoded again, and each encoding reduces the quality.
  const picking = pickImages({ aspect, crop: !isIos, quality: 0.4 });
  const [image] = await rejectIfAborted(session, picking);
  if (!image) return undefined;

  if (purpose !== undefined) latestImages.set(purpose, image);
  toast.loading(i18n.t('加载中...'), IMAGE_UPLOAD_TOAST_OPTIONS);
  const result = await moderatePickedImage(image.uri).catch(
    (error: unknown) => ({ kind: 'failed', error }) as const,
  );
  const isReplaced = purpose !== undefined && latestImages.get(purpose) !== image;
  // The toast now shows the progress or the result of the newer image, so do not change it.
  if (isReplaced) return undefined;
  if (result.kind === 'failed') throw result.error;
  if (result.kind === 'approved') return result.url;
  toast.error(i18n.t(result.reason), IMAGE_UPLOAD_TOAST_OPTIONS);
  return null;
}
