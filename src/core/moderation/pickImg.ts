import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { AbortedError, getSessionSignal, rejectIfAborted } from '../events';
import { i18n } from '../i18n';
import { INVALID_IMAGE_TEXT, sanitizePhoto } from '../media';
import { checkImage } from '../uploads';

/**
 * The toast that says "loading" while a picked image is uploaded and saved. The caller replaces it
 * with the result, or dismisses it.
 */
export const IMAGE_UPLOAD_TOAST = { id: 'checkImage' };

interface Options {
  /** Width and height of the crop, such as [1, 1] for a square. */
  aspect?: [number, number];
  /**
   * Identifies what the image is for, such as one role's background. Only the newest image counts.
   */
  purpose?: string;
}

/** The newest picked image for each purpose. */
const newestChoices = new Map<string, symbol>();

/** Records a new choice, and returns a function that tells whether a newer one has replaced it. */
function recordChoice(purpose: string | undefined): () => boolean {
  if (purpose === undefined) return () => false;
  const choice = Symbol(purpose);
  newestChoices.set(purpose, choice);
  return () => newestChoices.get(purpose) !== choice;
}

/**
 * Uploads a picked image and has it moderated. Resolves to null after showing why it is rejected.
 */
async function uploadChecked(
  pickedUri: string,
  isReplaced: () => boolean,
  signal: AbortSignal,
): Promise<string | null> {
  const showRejection = (reason: string) => {
    if (!isReplaced()) toast.error(i18n.t(reason), IMAGE_UPLOAD_TOAST);
  };
  const photo = await rejectIfAborted(
    signal,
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
 * to null if the image was rejected, or to undefined if none was picked or a newer image replaces
 * it.
 *
 * With a URL, and when this rejects, the toast still says "loading". The caller saves the URL and
 * then replaces the toast with the result.
 */
export async function pickImg({ aspect, purpose }: Options = {}): Promise<
  string | null | undefined
> {
  const signal = getSessionSignal();
  // iPhones do not crop here, so they return the original file, which is re-encoded below.
  const picking = pickImages({ aspect, crop: !isIos, quality: 0.4 });
  const [image] = await rejectIfAborted(signal, picking);
  if (!image) return undefined;

  const isReplaced = recordChoice(purpose);
  toast.loading(i18n.t('加载中...'), IMAGE_UPLOAD_TOAST);
  try {
    const imageUrl = await uploadChecked(image.uri, isReplaced, signal);
    return isReplaced() ? undefined : imageUrl;
  } catch (error) {
    if (isReplaced()) return undefined;
    // The session has ended, so the caller shows no result that would replace the toast.
    if (error instanceof AbortedError) toast.dismiss(IMAGE_UPLOAD_TOAST.id);
    throw error;
  }
}
