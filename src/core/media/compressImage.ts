import { files } from '@/platform/files';
import { resizeToJpeg, type DrawnPicture } from '@/platform/images';
import { logger } from '../diagnostics';
import { BYTES_PER_MB, getImageDimensions, getImageSize } from './imageSize';

/** The file to use: a new one after a compression, else the one given. */
type Compressed =
  { uri: DrawnPicture; wasCompressed: true } | { uri: string; wasCompressed: false };

export type CompressionResult = Compressed & {
  /** 0 when it cannot be read. */
  originalSizeInMB: number;
  compressedSizeInMB?: number;
};

/** Shrinks a picture whose file is larger than the threshold. */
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

    const isPortrait = portraitAware && (await isTallerThanWide(uri));
    const result = await resizeToJpeg(uri, isPortrait ? { height: width } : { width }, quality);
    const compressed = await files.getInfo(result);
    return {
      uri: result,
      originalSizeInMB,
      ...(compressed.size && { compressedSizeInMB: compressed.size / BYTES_PER_MB }),
      wasCompressed: true,
    };
  } catch (error) {
    logger.error('Error compressing image:', error);
    return { uri, originalSizeInMB: 0, wasCompressed: false };
  }
}

async function isTallerThanWide(uri: string): Promise<boolean> {
  const { width, height } = await getImageDimensions(uri);
  return width < height;
}

type ProcessedImage = ({ success: true } & Compressed) | { success: false; error: string };

/** Makes a picked picture ready for its upload. */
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
