import { files } from '@/platform/files';
import { logger } from '../diagnostics';
import { compressImage, getExtension, moveCompressedImageToTarget } from '../media';

const IMAGE_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.webp', '.heic', '.heif'];

/** Larger files are compressed. */
const MAX_AVATAR_SIZE_MB = 0.5;
/** The maximum length of the longer side of a compressed avatar, in pixels. */
const MAX_AVATAR_SIDE_PX = 800;
const JPEG_QUALITY = 0.7;

/** Splits the file name of a path or URL. The extension starts with its dot, or is empty. */
function splitFileName(reference: string): { name: string; extension: string } {
  const fullName = reference.split(/[?#]/)[0]!.split('/').pop() ?? '';
  const extension = getExtension(fullName);
  return { name: fullName.slice(0, fullName.length - extension.length), extension };
}

/** Returns the file name of a path or URL, without its extension. */
export const getFileName = (reference: string): string => splitFileName(reference).name;

/**
 * Returns the name of the cached copy, without an extension. The file names of avatars are unique,
 * so the folder in the URL is not needed. Replaces "%", because an encoded "/" in a URL could lead
 * to a file outside of the cache.
 */
const getCachedFileName = (reference: string): string =>
  getFileName(reference).replaceAll('%', '_');

/**
 * Finds the cached copy of an image. Tries all extensions, because compressing the image may have
 * changed its extension.
 */
async function findCachedFile(directory: string, reference: string): Promise<string | undefined> {
  for (const extension of IMAGE_EXTENSIONS) {
    const path = `${directory}${getCachedFileName(reference)}${extension}`;
    const { exists } = await files.getInfo(path);
    if (exists) return path;
  }
  return undefined;
}

/**
 * Copies or downloads an image, and resolves to whether that was successful. An error page never
 * becomes the cached avatar, because `files.download` writes no file after an error status.
 */
async function copyOrDownloadImage(uri: string, target: string): Promise<boolean> {
  if (!uri.startsWith('http')) {
    await files.copy(uri, target);
    return true;
  }
  const { status } = await files.download(uri, target);
  return status === 200;
}

/** Compresses an image if it is large, and resolves to the path of the file to use. */
async function compressCachedImage(path: string): Promise<string> {
  try {
    const limitsLongerSide = true;
    const result = await compressImage(
      path,
      MAX_AVATAR_SIZE_MB,
      MAX_AVATAR_SIDE_PX,
      JPEG_QUALITY,
      limitsLongerSide,
    );
    return result.wasCompressed ? await moveCompressedImageToTarget(result.uri, path) : path;
  } catch (error) {
    logger.warning('compressing image error:', error);
    return path;
  }
}

async function deleteCachedFile(directory: string, reference: string): Promise<void> {
  const path = await findCachedFile(directory, reference);
  if (path) await files.delete(path);
}

/**
 * Copies or downloads an avatar into the directory. Resolves to the path of the copy, or to
 * undefined if the server refuses the download. Rejects after other failures.
 */
async function addAvatarToCache(directory: string, uri: string): Promise<string | undefined> {
  const target = `${directory}${getCachedFileName(uri)}${splitFileName(uri).extension}`;
  const isCopied = await copyOrDownloadImage(uri, target);
  return isCopied ? compressCachedImage(target) : undefined;
}

/**
 * Copies an avatar into the directory, unless a copy exists already. After a download, deletes the
 * copy of `oldUri`, the role's previous avatar. Resolves to the path of the copy, or to `uri`
 * itself if anything fails. Never rejects.
 */
export async function cacheAvatar(
  directory: string,
  uri: string,
  oldUri?: string,
): Promise<string> {
  try {
    await files.makeDirectory(directory);
    const cachedPath = await findCachedFile(directory, uri);
    if (cachedPath) return cachedPath;
    const path = await addAvatarToCache(directory, uri);
    if (!path) return uri;

    const isReplacement = !!oldUri && getCachedFileName(oldUri) !== getCachedFileName(uri);
    if (isReplacement && uri.startsWith('http')) {
      // Ignore a failure, because a remaining old file only takes up space.
      void deleteCachedFile(directory, oldUri).catch(() => undefined);
    }
    return path;
  } catch {
    return uri;
  }
}
