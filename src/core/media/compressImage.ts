import { files } from '@/platform/files';
import { resizeToJpeg, type MetadataFreeImageUri } from '@/platform/images';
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

async function isPortrait(uri: string): Promise<boolean> {
  const { width, height } = await getImageDimensions(uri);
  return width < height;
}

/**
 * Compresses an image if its file is larger than `thresholdMB`. Never rejects: if the file is
 * missing or cannot be compressed, logs the error and resolves to the original URI.
 *
 * @param width The exact width of the compressed image in pixels. A narrower image is enlarged.
 * @param quality The quality of the JPEG file, from 0 to 1.
 * @param portraitAware Whether `width` applies to the longer side, which is a portrait's height.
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

    const setsHeight = portraitAware && (await isPortrait(uri));
    const targetSize = setsHeight ? { height: width } : { width };
    const compressedUri = await resizeToJpeg(uri, targetSize, quality);
    const { size: compressedSize } = await files.getInfo(compressedUri);
    return {
      uri: compressedUri,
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
 * Compresses a large image before its upload. Only a missing or empty file counts as a failure. An
 * image that cannot be compressed counts as a success, because the caller can still use the
 * original. Never rejects.
 */
export async function processImage(
  uri: string,
  { compressThresholdMB = 2, maxWidth = 1920, compressQuality = 0.7 } = {},
): Promise<ImageProcessingResult> {
  // Check this first, because `compressImage` also resolves to the original URI if the file is
  // missing.
  const { sizeInMB } = await getImageSize(uri);
  const isMissing = sizeInMB === -1;
  if (isMissing) return { success: false, error: '图片文件不存在' };
  const image = await compressImage(uri, compressThresholdMB, maxWidth, compressQuality);
  return image.wasCompressed
    ? { success: true, uri: image.uri, wasCompressed: true }
    : { success: true, uri, wasCompressed: false };
}
