import {
  convertToMetadataFreePng,
  cropToJpeg,
  getSizeInPixels,
  type MetadataFreeImage,
} from '@/platform/images';

const MAX_PHOTO_SIDE_PX = 2048;

/**
 * Means "This file is not a usable image. Please choose another one". The Chinese text is also the
 * key of the translations.
 */
export const INVALID_IMAGE_TEXT = '这个文件不是可用的图片，请重新选择';

/**
 * Resolves to whether the device can read a file as an image. Tries to read the file, because its
 * extension may be wrong.
 */
export const isReadableImage = (uri: string): Promise<boolean> =>
  getSizeInPixels(uri).then(
    ({ width, height }) => width > 0 && height > 0,
    () => false,
  );

/**
 * Creates an upright copy of a picked photo, without metadata such as the location. Transparent
 * parts become white, unless `shouldKeepTransparency` is set. Rejects if the file is not an image.
 * The caller must free the copy with `revokeBrowserImageUrl`.
 */
export async function copyPhotoWithoutMetadata(
  uri: string,
  { shouldKeepTransparency = false } = {},
): Promise<MetadataFreeImage> {
  const { width, height } = await getSizeInPixels(uri);
  if (!(width > 0 && height > 0)) throw new Error('The image has no size');
  const scale = Math.min(1, MAX_PHOTO_SIDE_PX / Math.max(width, height));
  const scaleSide = (side: number) => Math.max(1, Math.round(side * scale));
  const size = { width: scaleSide(width), height: scaleSide(height) };
  return shouldKeepTransparency
    ? convertToMetadataFreePng(uri, size)
    : cropToJpeg(uri, { size, quality: 0.85 });
}
