import { files } from '@/platform/files';
import { logger } from '../diagnostics';
import { compressImage, getExtension, moveCompressedImageToTarget } from '../media';

/** The extensions that cached files can have. */
const IMAGE_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.webp', '.heic', '.heif'];

/** Avatars with larger files are compressed, if possible. */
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

const isRemote = (uri: string): boolean => uri.startsWith('http');

/** Returns the file name of a path or URL, without its extension. */
export const getFileName = (reference: string): string => splitFileName(reference).name;

/**
 * Returns the name of the cached copy: the avatar's unique file name, without the extension.
 * Replaces "%", because an encoded "/" ("%2F") could lead to a file outside of the cache.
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

async function deleteCachedFile(directory: string, reference: string): Promise<void> {
  const path = await findCachedFile(directory, reference);
  if (path) await files.delete(path);
}

/**
 * Downloads an image into the cache, or copies a local image, and compresses it if it is large.
 * Resolves to the path of the new file, or to undefined if the server returns an error. In that
 * case, `files.download` writes no file.
 */
async function downloadOrCopyAvatar(directory: string, uri: string): Promise<string | undefined> {
  const extension = splitFileName(uri).extension.toLowerCase();
  // Replace unknown extensions with ".jpg", because `findCachedFile` finds only known extensions.
  // The widget ignores the extension and detects the image format from the content.
  const cachedExtension = IMAGE_EXTENSIONS.includes(extension) ? extension : '.jpg';
  const target = `${directory}${getCachedFileName(uri)}${cachedExtension}`;
  if (isRemote(uri)) {
    const { status } = await files.download(uri, target);
    if (status !== 200) return undefined;
  } else {
    await files.copy(uri, target);
  }
  const limitsLongerSide = true;
  const image = await compressImage(
    target,
    MAX_AVATAR_SIZE_MB,
    MAX_AVATAR_SIDE_PX,
    JPEG_QUALITY,
    limitsLongerSide,
  );
  return image.wasCompressed ? moveCompressedImageToTarget(image.uri, target) : target;
}

/**
 * Downloads or copies an avatar into the directory, and resolves to the path of the new file, or to
 * `uri` if this fails. If the avatar was downloaded, also deletes the file of the previous avatar,
 * `oldUri`.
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
    const newPath = await downloadOrCopyAvatar(directory, uri);
    if (!newPath) return uri;

    const isReplacement = !!oldUri && getCachedFileName(oldUri) !== getCachedFileName(uri);
    if (isReplacement && isRemote(uri)) {
      // Ignore a failure, because a remaining old file only takes up space.
      void deleteCachedFile(directory, oldUri).catch(() => undefined);
    }
    return newPath;
  } catch (error) {
    logger.warning('Failed to copy an avatar for the widget:', error);
    return uri;
  }
}
