import { files } from '@/platform/files';
import { resizeToJpeg, type RedrawnImageUri } from '@/platform/images';
import { logger } from '../diagnostics';
import { BYTES_PER_MB, getImageDimensions, getImageSize } from './imageSize';

/** The file to use: the compressed copy, or the original if it was not compressed. */
type ImageToUse =
  { uri: RedrawnImageUri; wasCompressed: true } | { uri: string; wasCompressed: false };

export type CompressionResult = ImageToUse & {
  /** 0 if the size is unknown. */
  originalSizeInMB: number;
  compressedSizeInMB?: number;
};

async function isPortrait(uri: string): Promise<boolean> {
  const { width, height } = await getImageDimensions(uri);
  return width < height;
}

interface ResizeOptions {
  /** In pixels. */
  maxWidth: number;
  /** From 0 to 1. */
  quality: number;
  /**
   * Whether `maxWidth` limits the longer side of the image. For a portrait, it is then the maximum
   * height.
   */
  limitsLongerSide?: boolean;
}

/** Resizes an image into a new JPEG, and resolves to its URI. */
async function resizeImage(
  uri: string,
  { maxWidth, quality, limitsLongerSide = false }: ResizeOptions,
): Promise<RedrawnImageUri> {
  const limitsHeight = limitsLongerSide && (await isPortrait(uri));
  return resizeToJpeg(uri, limitsHeight ? { height: maxWidth } : { width: maxWidth }, quality);
}

/**
 * Compresses an image if `sizeInMB` is above the threshold. Otherwise, returns the original.
 * Rejects if the image cannot be compressed.
 */
async function compressAboveThreshold(
  { uri, sizeInMB }: { uri: string; sizeInMB: number },
  thresholdMB: number,
  options: ResizeOptions,
): Promise<ImageToUse> {
  if (sizeInMB <= thresholdMB) return { uri, wasCompressed: false };
  const compressedUri = await resizeImage(uri, options);
  return { uri: compressedUri, wasCompressed: true };
}

/**
 * Compresses an image if its file is larger than `thresholdMB`, and measures both files. Never
 * rejects: after an error, and for a missing file, the result is the original URI. To find out
 * whether the file is missing, use `processImage`.
 *
 * @param width The maximum width in pixels.
 * @param quality The quality of the JPEG file, from 0 to 1.
 * @param portraitAware Whether `width` limits the longer side of the image. For a portrait, it is
 *   then the maximum height.
 */
export async function compressImage(
  uri: string,
  thresholdMB = 2,
  width = 1920,
  quality = 0.7,
  portraitAware = false,
): Promise<CompressionResult> {
  const options = { maxWidth: width, quality, limitsLongerSide: portraitAware };
  try {
    const { size } = await files.getInfo(uri);
    if (!size) return { uri, originalSizeInMB: 0, wasCompressed: false };
    const originalSizeInMB = size / BYTES_PER_MB;
    const image = await compressAboveThreshold(
      { uri, sizeInMB: originalSizeInMB },
      thresholdMB,
      options,
    );
    const result: CompressionResult = { ...image, originalSizeInMB };
    if (!result.wasCompressed) return result;

    const compressedFile = await files.getInfo(result.uri);
    if (compressedFile.size) result.compressedSizeInMB = compressedFile.size / BYTES_PER_MB;
    return result;
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}

type ProcessedImage = ({ success: true } & ImageToUse) | { success: false; error: string };

/**
 * Prepares a picked image for its upload. Compresses a large file, or keeps the original if that
 * fails. Returns an error only if the file is missing. `error` is a translation key. Never rejects.
 */
export async function processImage(
  uri: string,
  { compressThresholdMB = 2, maxWidth = 1920, compressQuality = 0.7 } = {},
): Promise<ProcessedImage> {
  const { sizeInMB } = await getImageSize(uri);
  const isMissing = sizeInMB === -1;
  if (isMissing) return { success: false, error: '图片文件不存在' };
  const options = { maxWidth, quality: compressQuality };
  try {
    const image = await compressAboveThreshold({ uri, sizeInMB }, compressThresholdMB, options);
    return { success: true, ...image };
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { success: true, uri, wasCompressed: false };
  }
}
