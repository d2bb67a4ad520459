import { files } from '@/platform/files';
import { getSizeInPixels, type SizeInPixels } from '@/platform/images';
import { logger } from '../diagnostics';

export const BYTES_PER_MB = 1024 * 1024;

/**
 * Resolves to the size of the image file in megabytes, or to -1 if the file is missing or its size
 * is unknown.
 */
export async function getImageSize(uri: string): Promise<{ sizeInMB: number }> {
  try {
    const { size } = await files.getInfo(uri);
    return { sizeInMB: size ? size / BYTES_PER_MB : -1 };
  } catch (error) {
    logger.error('Error validating image size:', error);
    return { sizeInMB: -1 };
  }
}

export const getImageDimensions = (uri: string): Promise<SizeInPixels> => getSizeInPixels(uri);

/** Resolves to the size of a picked image in bytes, or to null if it is unknown. */
export async function getAssetFileBytes(asset: {
  uri: string;
  fileSize?: number;
}): Promise<number | null> {
  if (asset.fileSize && asset.fileSize > 0) return asset.fileSize;
  const { sizeInMB } = await getImageSize(asset.uri);
  return sizeInMB === -1 ? null : Math.round(sizeInMB * BYTES_PER_MB);
}
