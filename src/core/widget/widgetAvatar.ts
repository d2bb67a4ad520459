import { files } from '@/platform/files';
import { widgetClient } from '@/platform/widget';
import { logger } from '../diagnostics';
import {
  checkLocalImage,
  compressImage,
  getExtension,
  getLocalFilePrefix,
  moveCompressedImageToTarget,
} from '../media';

const IMAGE_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.webp', '.heic', '.heif'];

const getNameWithExtension = (reference: string): string =>
  reference.split(/[?#]/)[0]!.split('/').pop() ?? '';

/** Returns the file name of a path or URL, without its extension. */
export function getFileName(reference: string): string {
  const name = getNameWithExtension(reference);
  return name.slice(0, name.length - getExtension(name).length);
}

/**
 * Returns the name of the cached copy. Replaces "%", because an encoded "/" in a URL could lead to
 * a file outside of the cache.
 */
const getCacheName = (reference: string): string => getFileName(reference).replaceAll('%', '_');

/** Finds the cached copy of an image. Compressing it may have changed its extension. */
async function findCachedFile(directory: string, reference: string): Promise<string | undefined> {
  for (const extension of IMAGE_EXTENSIONS) {
    const path = `${directory}${getCacheName(reference)}${extension}`;
    const { exists } = await files.getInfo(path);
    if (exists) return path;
  }
  return undefined;
}

/** Copies or downloads an image. Resolves to whether that was successful. */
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
    const result = await compressImage(path, 0.5, 800, 0.7, true);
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

async function cacheAvatar(directory: string, uri: string, oldUri?: string): Promise<string> {
  await files.makeDirectory(directory);
  const cachedPath = await findCachedFile(directory, uri);
  if (cachedPath) return cachedPath;

  const target = `${directory}${getCacheName(uri)}${getExtension(getNameWithExtension(uri))}`;
  const isCopied = await copyOrDownloadImage(uri, target);
  if (!isCopied) return uri;
  const path = await compressCachedImage(target);
  const isReplacement = !!oldUri && getCacheName(oldUri) !== getCacheName(uri);
  if (isReplacement && uri.startsWith('http')) {
    // Ignore a failure, because a remaining old file only takes up space.
    void deleteCachedFile(directory, oldUri).catch(() => undefined);
  }
  return path;
}

/**
 * Copies an avatar to where the widget can read it, and resolves to the path of the copy. Deletes
 * the copy of `oldUri`, the role's previous avatar. Resolves to `uri` itself if the widget can read
 * that, or if anything fails.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = widgetClient.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !widgetClient.canReadAppFiles;
  if (!directory || !(isRemote || isUnreadableFile)) return uri;
  try {
    return await cacheAvatar(directory, uri, oldUri);
  } catch {
    return uri;
  }
}

/** Resolves to a role's avatar as a URL, as a path, or as the name of an image in the widget. */
export async function processAvatar(avatar: string | number | undefined): Promise<string> {
  if (!avatar || typeof avatar !== 'string') return 'icon';
  if (avatar.startsWith('http')) return avatar;
  const isStored = await checkLocalImage(avatar);
  const path = isStored ? getLocalFilePrefix(avatar) : undefined;
  return path || 'default_avatar';
}

const MAX_CACHED_AVATARS = 5;

/** Stores the first few different avatars of a list for the widget, in the background. */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MAX_CACHED_AVATARS)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
