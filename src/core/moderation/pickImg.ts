import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { AbortedError, getSessionSignal, rejectIfAborted } from '../events';
import { i18n } from '../i18n';
import { INVALID_IMAGE_TEXT, sanitizePhoto } from '../media';
import { checkImage } from '../uploads';

/**
 * The id of the toast that shows "loading" while a picked image is uploaded and saved. After that,
 * the caller shows the result in the same toast, or dismisses it.
 */
export const IMAGE_UPLOAD_TOAST = { id: 'checkImage' };

interface PickImgOptions {
  /** Width and height of the crop, such as [1, 1] for a square. */
  aspect?: [number, number];
  /**
   * What the image is for, such as one role's background. A new image replaces an earlier one with
   * the same purpose, even if the earlier one is still being uploaded.
   */
  purpose?: string;
}

/** Identifies the newest picked image for each purpose. */
const newestChoices = new Map<string, symbol>();

/**
 * Records that the user has picked an image. Returns a function that tells whether a newer image
 * with the same purpose has replaced it.
 */
function recordImageChoice(purpose: string | undefined): () => boolean {
  if (purpose === undefined) return () => false;
  const choice = Symbol(purpose);
  newestChoices.set(purpose, choice);
  return () => newestChoices.get(purpose) !== choice;
}

/**
 * Uploads a picked image and has it moderated. Resolves to null after showing why it is rejected.
 */
async function uploadAndModerate(
  pickedUri: string,
  isReplaced: () => boolean,
  signal: AbortSignal,
): Promise<string | null> {
  const showRejection = (reason: string) => {
    if (!isReplaced()) toast.error(i18n.t(reason), IMAGE_UPLOAD_TOAST);
  };
  const photo = await rejectIfAborted(
    signal,
    // `sanitizePhoto` rejects if the picked file is not an image.
    sanitizePhoto(pickedUri).catch(() => undefined),
  );
  if (!photo) {
    showRejection(INVALID_IMAGE_TEXT);
    return null;
  }
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    if (success) return imageUrl;
    showRejection('图片包含敏感内容，请重新选择');
    return null;
  } finally {
    releaseImage(photo.uri);
  }
}

/**
 * Lets the user pick an image, uploads it and has it moderated. Resolves to the URL of the upload,
 * to null if the image was rejected, or to undefined if the user picked no image or a newer image
 * replaces it.
 *
 * If this resolves to a URL or rejects, the "loading" toast is still visible. The caller then saves
 * the URL and replaces the toast with the result.
 */
export async function pickImg({ aspect, purpose }: PickImgOptions = {}): Promise<
  string | null | undefined
> {
  const signal = getSessionSignal();
  // Do not crop on iPhones, so that the picker returns the original file. `sanitizePhoto`
  // re-encodes it anyway.
  const picking = pickImages({ aspect, crop: !isIos, quality: 0.4 });
  const [image] = await rejectIfAborted(signal, picking);
  if (!image) return undefined;

  const isReplaced = recordImageChoice(purpose);
  toast.loading(i18n.t('加载中...'), IMAGE_UPLOAD_TOAST);
  try {
    const imageUrl = await uploadAndModerate(image.uri, isReplaced, signal);
    return isReplaced() ? undefined : imageUrl;
  } catch (error) {
    if (isReplaced()) return undefined;
    // If the session has ended, the caller shows no result, so remove the toast here.
    if (error instanceof AbortedError) toast.dismiss(IMAGE_UPLOAD_TOAST.id);
    throw error;
  }
}
