import { files } from '@/platform/files';
import { getExtension } from '../media';

/** The extensions that cached files can have. */
const IMAGE_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.webp', '.heic', '.heif'];

/** Splits the file name of a path or URL. The extension starts with its dot, or is empty. */
function splitFileName(pathOrUrl: string): { name: string; extension: string } {
  const fullName = pathOrUrl.split(/[?#]/)[0]!.split('/').pop() ?? '';
  const extension = getExtension(fullName);
  return { name: fullName.slice(0, fullName.length - extension.length), extension };
}

/**
 * Returns the file name of a path or URL, without its extension. Use `getCachedFileName` to build
 * paths.
 */
export const getFileName = (pathOrUrl: string): string => splitFileName(pathOrUrl).name;

/**
 * Returns the name of the cached copy: the avatar's unique file name, without the extension.
 * Replaces "%", because an encoded "/" ("%2F") could lead to a file outside of the cache.
 */
export const getCachedFileName = (pathOrUrl: string): string =>
  getFileName(pathOrUrl).replaceAll('%', '_');

/**
 * Replaces unknown extensions with ".jpg", because `findCachedFile` finds only known extensions.
 * The widget detects the format of an image from its content.
 */
export function getCachedFileExtension(pathOrUrl: string): string {
  const extension = splitFileName(pathOrUrl).extension.toLowerCase();
  return IMAGE_EXTENSIONS.includes(extension) ? extension : '.jpg';
}

/**
 * Finds the cached copy of an avatar. Tries all extensions, because compressing the image may have
 * changed its extension.
 */
export async function findCachedFile(
  directory: string,
  pathOrUrl: string,
): Promise<string | undefined> {
  for (const extension of IMAGE_EXTENSIONS) {
    const path = `${directory}${getCachedFileName(pathOrUrl)}${extension}`;
    const { exists } = await files.getInfo(path);
    if (exists) return path;
  }
  return undefined;
}

export async function deleteCachedFile(directory: string, pathOrUrl: string): Promise<void> {
  const path = await findCachedFile(directory, pathOrUrl);
  if (path) await files.delete(path);
}
