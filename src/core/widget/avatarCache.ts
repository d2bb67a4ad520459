import { files } from '@/platform/files';
import { createId } from '@/platform/ids';
import { logger } from '../diagnostics';
import { compressLargeImage, moveCompressedImageToTarget } from '../media';
import {
  deleteCachedFile,
  findCachedFile,
  getCachedFileExtension,
  getCachedFileName,
} from './cachedAvatarFiles';

const COMPRESSION = { thresholdMB: 0.5, limit: { maxSide: 800 }, quality: 0.7 };

const isRemote = (uri: string): boolean => uri.startsWith('http');

/**
 * Downloads an image, or copies a local image, and resolves to the path of the new file. Resolves
 * to undefined if the server returns an error. In that case, `files.download` writes no file.
 */
async function copyToTemporaryFile(uri: string): Promise<string | undefined> {
  const path = `${files.cacheDirectory}${createId()}${getCachedFileExtension(uri)}`;
  if (!isRemote(uri)) {
    await files.copy(uri, path);
    return path;
  }
  const { status } = await files.download(uri, path);
  return status === 200 ? path : undefined;
}

/**
 * Adds a copy of an avatar to the cache. Compresses the copy first, because another call could
 * otherwise return the path of the large file, which is deleted after the compression.
 */
async function addToCache(directory: string, uri: string): Promise<string | undefined> {
  const temporaryPath = await copyToTemporaryFile(uri);
  if (!temporaryPath) return undefined;
  const image = await compressLargeImage(temporaryPath, COMPRESSION);
  // Ignore a failure, because the system deletes temporary files later.
  if (image.wasCompressed) void files.delete(temporaryPath).catch(() => undefined);
  const target = `${directory}${getCachedFileName(uri)}${getCachedFileExtension(uri)}`;
  return moveCompressedImageToTarget(image.uri, target);
}

/**
 * Resolves to the path of an avatar's copy in the directory, or to undefined if there is no copy
 * and none can be created. If the avatar was downloaded, also deletes the copy of the previous
 * avatar, `oldUri`.
 */
export async function cacheAvatar(
  directory: string,
  uri: string,
  oldUri?: string,
): Promise<string | undefined> {
  try {
    await files.makeDirectory(directory);
    const cachedPath = await findCachedFile(directory, uri);
    if (cachedPath) return cachedPath;
    const newPath = await addToCache(directory, uri);
    if (!newPath) return undefined;

    const isReplacement = !!oldUri && getCachedFileName(oldUri) !== getCachedFileName(uri);
    if (isReplacement && isRemote(uri)) {
      // Ignore a failure, because a remaining old file only takes up space.
      void deleteCachedFile(directory, oldUri).catch(() => undefined);
    }
    return newPath;
  } catch (error) {
    logger.warning('Failed to copy an avatar for the widget:', error);
    return undefined;
  }
}
