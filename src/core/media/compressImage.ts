import { files } from '@/platform/files';
import { resizeToJpeg, type MetadataFreeImageUri, type TargetSize } from '@/platform/images';
import { logger } from '../diagnostics';
import { BYTES_PER_MB, getImageDimensions, getImageSize } from './imageSize';

/**
 * The compressed image, or the original image if `wasCompressed` is false. The original is used if
 * its file is small enough or if the compression has failed.
 */
type CompressedOrOriginalImage =
  { uri: MetadataFreeImageUri; wasCompressed: true } | { uri: string; wasCompressed: false };

export type CompressionResult = CompressedOrOriginalImage & {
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
 * Compresses an image if its file is larger than `thresholdMB`. Never rejects: if the file is
 * missing or cannot be compressed, resolves to the original URI. Use `processImage` to find out
 * about a missing file.
 *
 * @param width The maximum width of the compressed image in pixels. Never enlarges an image.
 * @param quality The quality of the JPEG file, from 0 to 1.
 * @param portraitAware Whether `width` limits the height of portrait images instead of their width.
 */
export async function compressImage(
  uri: string,
  thresholdMB = 2,
  width = 1920,
  quality = 0.7,
  portraitAware = false,
): Promise<CompressionResult> {
  try {
    const { size = 0 } = await files.getInfo(uri);
    const originalSizeInMB = size / BYTES_PER_MB;
    if (originalSizeInMB <= thresholdMB) return { uri, originalSizeInMB, wasCompressed: false };
    const targetSize = await getTargetSize(uri, width, portraitAware);
    const compressed = await resizeToJpeg(uri, targetSize, quality);
    const { size: compressedSize } = await files.getInfo(compressed.uri);
    return {
      uri: compressed.uri,
      wasCompressed: true,
      originalSizeInMB,
      compressedSizeInMB: compressedSize ? compressedSize / BYTES_PER_MB : undefined,
    };
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}

/** `error` is a translation key. */
type ImageProcessingResult =
  ({ success: true } & CompressedOrOriginalImage) | { success: false; error: string };

/**
 * Compresses an image with `compressImage`, but reports a missing or empty file as a failure. An
 * image that cannot be compressed is a success, because the caller can still use the original.
 */
export async function processImage(
  uri: string,
  { compressThresholdMB = 2, maxWidth = 1920, compressQuality = 0.7 } = {},
): Promise<ImageProcessingResult> {
  const { sizeInMB } = await getImageSize(uri);
  const isMissing = sizeInMB === -1;
  if (isMissing) return { success: false, error: '图片文件不存在' };
  const image = await compressImage(uri, compressThresholdMB, maxWidth, compressQuality);
  return { success: true, ...image };
}
