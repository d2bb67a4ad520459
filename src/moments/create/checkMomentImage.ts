import { getImageDimensions } from '@/core/media';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';
import type { RedrawnImageUri } from '@/platform/images';
import { appendSizeToUrl, getImageSize, getMomentImageUri } from '../store';
import { isWebUrl } from '../store/momentImages';

/**
 * Uploads an image for moderation. If the user edits a moment again, its image may exist only on
 * the server. Download such an image first, because phones can upload only local files.
 */
async function uploadAndCheckImage(image: string): Promise<ImageCheckResult> {
  const uri = getMomentImageUri(image) ?? '';
  // The casts are safe, because the image has no camera metadata: the app redraws each image when
  // the user chooses it.
  if (!isWebUrl(image)) return checkImage(uri as RedrawnImageUri);
  const localCopy = `${files.cacheDirectory}${createId()}.jpg`;
  try {
    const { status } = await files.download(uri, localCopy);
    if (status !== 200) throw new Error('The image could not be downloaded');
    return await checkImage(localCopy as RedrawnImageUri);
  } finally {
    files.delete(localCopy).catch(() => undefined);
  }
}

/** Uploads an image for moderation, and adds its size to the resulting URL. */
export async function checkMomentImage(image: string): Promise<ImageCheckResult> {
  const checkedImage = await uploadAndCheckImage(image);
  let size = getImageSize(image);
  if (!size) {
    // If the size cannot be determined now, it is added when the moment is first displayed.
    size = await getImageDimensions(getMomentImageUri(image) ?? '').catch(() => undefined);
  }
  if (!size) return checkedImage;
  return { ...checkedImage, imageUrl: appendSizeToUrl(checkedImage.imageUrl, size) };
}
