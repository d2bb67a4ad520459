import { pickImages, revokeBrowserImageUrl } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { getSessionSignal, rejectIfAborted } from '../events';
import { i18n } from '../i18n';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT } from '../media';
import { checkImage } from '../uploads';

/** The toast that shows the progress and the result of an image's upload. */
export const IMAGE_UPLOAD_TOAST_OPTIONS = { id: 'checkImage' };

export interface PickImgOptions {
  /**
   * Width and height of the crop, such as [1, 1] for a square. On iPhones, users cannot crop the
   * image, so it can have any shape.
   */
  aspect?: [number, number];
  /**
   * What the image is for, such as one role's background. A new image replaces an earlier one with
   * the same purpose, even if the earlier one is still being uploaded.
   */
  purpose?: string;
}

/**
 * For each purpose, such as a role's background, a symbol that identifies the image that the user
 * has picked last. Used to ignore earlier images that are still being uploaded.
 */
const latestPickIdByImagePurpose = new Map<string, symbol>();

/**
 * Call this when the user picks an image. The returned function checks whether the user has picked
 * another image for the same purpose since then.
 */
function createCheckForNewerPickedImage(purpose: string | undefined): () => boolean {
  if (purpose === undefined) return () => false;
  const imageId = Symbol(purpose);
  latestPickIdByImagePurpose.set(purpose, imageId);
  return () => latestPickIdByImagePurpose.get(purpose) !== imageId;
}

/** `reason` is a translation key. */
type ImageModerationResult =
  { kind: 'approved'; url: string } | { kind: 'rejected'; reason: string };

async function uploadAndModerateImage(
  pickedUri: string,
  signal: AbortSignal,
): Promise<ImageModerationResult> {
  const photo = await rejectIfAborted(
    signal,
    // This fails if the picked file is not an image.
    copyPhotoWithoutMetadata(pickedUri).catch(() => undefined),
  );
  if (!photo) return { kind: 'rejected', reason: INVALID_IMAGE_TEXT };
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    return success
      ? { kind: 'approved', url: imageUrl }
      : { kind: 'rejected', reason: '图片包含敏感内容，请重新选择' };
  } finally {
    revokeBrowserImageUrl(photo.uri);
  }
}

/**
 * Lets the user pick an image, uploads it and has it moderated. Resolves to the URL of the approved
 * image. The toast with `IMAGE_UPLOAD_TOAST_OPTIONS` then still shows "loading". After saving the
 * URL, the caller must show the result in the same toast.
 *
 * If the image was rejected, shows the reason in the toast and resolves to null. Resolves to
 * undefined if the user has cancelled or has picked a newer image.
 *
 * Rejects if picking or uploading fails. The caller must then show an error in the toast, unless
 * the session has ended. `pickImageOrShowError` does this.
 */
export async function pickImg({ aspect, purpose }: PickImgOptions = {}): Promise<
  string | null | undefined
> {
  const signal = getSessionSignal();
  // On iPhones, do not offer to crop the image, because the picker would encode the cropped image
  // again. `copyPhotoWithoutMetadata` also encodes the image later, and each encoding reduces the
  // quality.
  const picking = pickImages({ aspect, crop: !isIos, quality: 0.4 });
  const [image] = await rejectIfAborted(signal, picking);
  if (!image) return undefined;

  const isReplaced = createCheckForNewerPickedImage(purpose);
  toast.loading(i18n.t('加载中...'), IMAGE_UPLOAD_TOAST_OPTIONS);
  try {
    const result = await uploadAndModerateImage(image.uri, signal);
    // If the user has picked another image for the same purpose in the meantime, do not change the
    // toast, which now shows the progress or the result of that image.
    if (isReplaced()) return undefined;
    if (result.kind === 'approved') return result.url;
    toast.error(i18n.t(result.reason), IMAGE_UPLOAD_TOAST_OPTIONS);
    return null;
  } catch (error) {
    if (isReplaced()) return undefined;
    if (signal.aborted) toast.dismiss(IMAGE_UPLOAD_TOAST_OPTIONS.id);
    throw error;
  }
}
