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

/**
 * Compresses an image if its file is larger than `thresholdMB`. `width` is the maximum width or,
 * with `portraitAware`, the maximum length of the longer side. Never rejects: after an error, the
 * result is the original file.
 */
export async function compressImage(
  uri: string,
  thresholdMB = 2,
  width = 1920,
  quality = 0.7,
  portraitAware = false,
): Promise<CompressionResult> {
  try {
    const { size } = await files.getInfo(uri);
    if (!size) return { uri, originalSizeInMB: 0, wasCompressed: false };
    const originalSizeInMB = size / BYTES_PER_MB;
    if (originalSizeInMB <= thresholdMB) return { uri, originalSizeInMB, wasCompressed: false };

    const limitsHeight = portraitAware && (await isPortrait(uri));
    const maxSize = limitsHeight ? { height: width } : { width };
    const compressedUri = await resizeToJpeg(uri, maxSize, quality);
    const compressedFile = await files.getInfo(compressedUri);
    const result: CompressionResult = { uri: compressedUri, originalSizeInMB, wasCompressed: true };
    if (compressedFile.size) result.compressedSizeInMB = compressedFile.size / BYTES_PER_MB;
    return result;
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}

type ProcessedImage = ({ success: true } & ImageToUse) | { success: false; error: string };

/**
 * Prepares a picked image for its upload. If that fails, the result contains the reason as a
 * translation key.
 */
export async function processImage(
  uri: string,
  { compressThresholdMB = 2, maxWidth = 1920, compressQuality = 0.7 } = {},
): Promise<ProcessedImage> {
  const { sizeInMB } = await getImageSize(uri);
  if (sizeInMB === -1) return { success: false, error: '图片文件不存在' };
  const result = await compressImage(uri, compressThresholdMB, maxWidth, compressQuality);
  return result.wasCompressed
    ? { success: true, uri: result.uri, wasCompressed: true }
    : { success: true, uri: result.uri, wasCompressed: false };
}
