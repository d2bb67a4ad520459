import { resizeToJpeg, type MetadataFreeImageUri, type TargetSize } from '@/platform/images';
import { logger } from '../diagnostics';
import { getImageDimensions, readFileSizeInMB } from './imageSize';

interface CompressionOptions {
  /** Images with files up to this size are not compressed. */
  thresholdMB: number;
  /** The max width in pixels, or the max length of the longer side. */
  limit: { maxWidth: number } | { maxSide: number };
  /** The quality of the JPEG file, from 0 to 1. */
  quality: number;
}

export type CompressedOrOriginalImage =
  { uri: MetadataFreeImageUri; wasCompressed: true } | { uri: string; wasCompressed: false };

export type CompressionResult = CompressedOrOriginalImage & {
  /** 0 if the size is unknown. */
  originalSizeInMB: number;
  /** Undefined if the image was not compressed. */
  compressedSizeInMB?: number;
};

async function getTargetSize(uri: string, limit: CompressionOptions['limit']): Promise<TargetSize> {
  const { width, height } = await getImageDimensions(uri);
  if ('maxWidth' in limit) return { width: Math.min(width, limit.maxWidth) };
  return height > width
    ? { height: Math.min(height, limit.maxSide) }
    : { width: Math.min(width, limit.maxSide) };
}

/**
 * Creates a compressed copy of an image if its file is large. Resolves to the original image if no
 * copy is necessary or possible. Never rejects.
 */
export async function compressLargeImage(
  uri: string,
  { thresholdMB, limit, quality }: CompressionOptions,
): Promise<CompressionResult> {
  try {
    const originalSizeInMB = (await readFileSizeInMB(uri)) ?? 0;
    if (originalSizeInMB <= thresholdMB) return { uri, originalSizeInMB, wasCompressed: false };
    const targetSize = await getTargetSize(uri, limit);
    const copy = await resizeToJpeg(uri, targetSize, quality);
    const compressedSizeInMB = await readFileSizeInMB(copy.uri);
    return { uri: copy.uri, originalSizeInMB, compressedSizeInMB, wasCompressed: true };
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}

/** `compressLargeImage` with the parameters of the documented interface. */
export const compressImage = (
  uri: string,
  thresholdMB = 2,
  maxWidth = 1920,
  quality = 0.7,
  portraitAware = false,
): Promise<CompressionResult> =>
  compressLargeImage(uri, {
    thresholdMB,
    limit: portraitAware ? { maxSide: maxWidth } : { maxWidth },
    quality,
  });
