import { resizeToJpeg, type MetadataFreeImageUri, type TargetSize } from '@/platform/images';
import { logger } from '../diagnostics';
import { getImageDimensions, readFileSizeInMB } from './imageSize';

export type CompressedOrOriginalImage =
  { uri: MetadataFreeImageUri; wasCompressed: true } | { uri: string; wasCompressed: false };

type CompressionResult = CompressedOrOriginalImage & {
  /** 0 if the size is unknown. */
  originalSizeInMB: number;
  /** Undefined if the image was not compressed. */
  compressedSizeInMB?: number;
};

async function getTargetSize(
  uri: string,
  maxWidth: number,
  portraitAware: boolean,
): Promise<TargetSize> {
  const { width, height } = await getImageDimensions(uri);
  return portraitAware && height > width
    ? { height: Math.min(height, maxWidth) }
    : { width: Math.min(width, maxWidth) };
}

/**
 * Creates a compressed copy of an image if its file is larger than `thresholdMB`. Resolves to the
 * original image if no copy is necessary or possible. Never rejects.
 *
 * @param maxWidth The maximum width of the copy in pixels.
 * @param quality The quality of the JPEG file, from 0 to 1.
 * @param portraitAware Whether `maxWidth` limits the height of portrait images instead of their
 * width.
 */
export async function compressImage(
  uri: string,
  thresholdMB = 2,
  maxWidth = 1920,
  quality = 0.7,
  portraitAware = false,
): Promise<CompressionResult> {
  try {
    const originalSizeInMB = (await readFileSizeInMB(uri)) ?? 0;
    if (originalSizeInMB <= thresholdMB) return { uri, originalSizeInMB, wasCompressed: false };
    const targetSize = await getTargetSize(uri, maxWidth, portraitAware);
    const copy = await resizeToJpeg(uri, targetSize, quality);
    const compressedSizeInMB = await readFileSizeInMB(copy.uri);
    return { uri: copy.uri, originalSizeInMB, compressedSizeInMB, wasCompressed: true };
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}
