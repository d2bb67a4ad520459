import { files } from '@/platform/files';
import { getPixelSize, type PixelSize } from '@/platform/images';
import { logger } from '../diagnostics';

export const BYTES_PER_MB = 1024 * 1024;

/** The file's size, or -1 when there is no file or its size cannot be read. */
export async function getImageSize(uri: string): Promise<{ sizeInMB: number }> {
  try {
    const { size } = await files.getInfo(uri);
    return { sizeInMB: size ? size / BYTES_PER_MB : -1 };
  } catch (error) {
    logger.error('Error validating image size:', error);
    return { sizeInMB: -1 };
  }
}

/** In pixels. */
export const getImageDimensions = (uri: string): Promise<PixelSize> => getPixelSize(uri);

/** The byte size of a picked picture, or null when it cannot be read. */
export async function getAssetFileBytes(asset: {
  uri: string;
  fileSize?: number;
}): Promise<number | null> {
  if (asset.fileSize && asset.fileSize > 0) return asset.fileSize;
  const { sizeInMB } = await getImageSize(asset.uri);
  return sizeInMB === -1 ? null : Math.round(sizeInMB * BYTES_PER_MB);
}
