import { getImageDimensions } from '@/core/media';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';
import type { MetadataFreeImageUri } from '@/platform/images';
import { appendSizeToUrl, getImageSize, getMomentImageUri } from '../store';
import { isWebUrl } from '../store/momentImages';

/**
 * Uploads an image for moderation. If the image exists only on the server, downloads it first,
 * because phones can upload only local files.
 */
async function uploadAndCheckImage(image: string): Promise<ImageCheckResult> {
  const uri = getMomentImageUri(image) ?? '';
  // The casts are safe: when the user chose the image, the app copied only its pixels to a new
  // file. So the image contains no camera metadata, such as the location.
  if (!isWebUrl(image)) return checkImage(uri as MetadataFreeImageUri);
  const localCopy = `${files.cacheDirectory}${createId()}.jpg`;
  try {
    const { status } = await files.download(uri, localCopy);
    if (status !== 200) throw new Error('The image could not be downloaded');
    return await checkImage(localCopy as MetadataFreeImageUri);
  } finally {
    files.delete(localCopy).catch(() => undefined);
  }
}

/** Uploads an image for moderation, and adds its size to the resulting URL. */
export async function checkMomentImage(image: string): Promise<ImageCheckResult> {
  const checkedImage = await uploadAndCheckImage(image);
  let size = getImageSize(image);
  if (!size) {
    // Ignore an error, because the app determines the size again when it first displays the moment.
    size = await getImageDimensions(getMomentImageUri(image) ?? '').catch(() => undefined);
  }
  if (!size) return checkedImage;
  return { ...checkedImage, imageUrl: appendSizeToUrl(checkedImage.imageUrl, size) };
}
