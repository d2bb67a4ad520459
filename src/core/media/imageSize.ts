import { files } from '@/platform/files';
import { getSizeInPixels, type SizeInPixels } from '@/platform/images';
import { logger } from '../diagnostics';

const BYTES_PER_MB = 1024 * 1024;

/**
 * Resolves to the size of a file in megabytes, or to undefined if the file is missing or empty, or
 * if its size is unknown.
 */
export async function readFileSizeInMB(uri: string): Promise<number | undefined> {
  const { size } = await files.getInfo(uri);
  return size ? size / BYTES_PER_MB : undefined;
}

/** Never rejects. `sizeInMB` is -1 if the file is missing or empty, or if its size is unknown. */
export async function getImageSize(uri: string): Promise<{ sizeInMB: number }> {
  try {
    return { sizeInMB: (await readFileSizeInMB(uri)) ?? -1 };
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
