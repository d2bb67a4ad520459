import { compressLargeImage, type CompressedOrOriginalImage } from './compressLargeImage';
import { getAssetFileBytes } from './imageSize';

/** `error` is a translation key. */
type ImageProcessingResult =
  ({ success: true } & CompressedOrOriginalImage) | { success: false; error: string };

/**
 * Compresses an image that the user sends, if its file is large. Fails only if the file is missing
 * or empty. If the image cannot be compressed, the result contains the original image.
 */
export async function processImage(
  uri: string,
  { compressThresholdMB = 2, maxWidth = 1920, compressQuality = 0.7 } = {},
): Promise<ImageProcessingResult> {
  const fileBytes = await getAssetFileBytes({ uri });
  if (fileBytes === null) return { success: false, error: '图片文件不存在' };
  const image = await compressLargeImage(uri, {
    thresholdMB: compressThresholdMB,
    limit: { maxWidth },
    quality: compressQuality,
  });
  return { success: true, ...image };
}
