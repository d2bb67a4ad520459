import { files } from '@/platform/files';
import { widgetHost } from '@/platform/widget';
import { logger } from '../diagnostics';
import {
  checkLocalImage,
  compressImage,
  getExtension,
  getLocalFilePrefix,
  moveCompressedImageToTarget,
} from '../media';

const EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.webp', '.heic', '.heif'];

const getNameWithExtension = (reference: string): string =>
  reference.split(/[?#]/)[0]!.split('/').pop() ?? '';

/** The file name of a path or an address, without its extension. */
export function getFileName(reference: string): string {
  const name = getNameWithExtension(reference);
  return name.slice(0, name.length - getExtension(name).length);
}

/** An encoded "/" in an address would lead the file out of the cache. */
const getCacheName = (reference: string): string => getFileName(reference).replaceAll('%', '_');

async function findCached(directory: string, reference: string): Promise<string | undefined> {
  for (const extension of EXTENSIONS) {
    const path = `${directory}${getCacheName(reference)}${extension}`;
    if ((await files.getInfo(path)).exists) return path;
  }
  return undefined;
}

/** Copies or downloads a picture into the cache; answers whether it is there. */
async function fetchTo(target: string, uri: string): Promise<boolean> {
  if (!uri.startsWith('http')) {
    await files.copy(uri, target);
    return true;
  }
  return (await files.download(uri, target)).status === 200;
}

async function shrink(path: string): Promise<string> {
  try {
    const result = await compressImage(path, 0.5, 800, 0.7, true);
    return result.wasCompressed ? await moveCompressedImageToTarget(result.uri, path) : path;
  } catch (error) {
    logger.warning('compressing image error:', error);
    return path;
  }
}

async function forget(directory: string, reference: string): Promise<void> {
  const path = await findCached(directory, reference);
  if (path) await files.delete(path);
}

async function cacheAvatar(directory: string, uri: string, oldUri?: string): Promise<string> {
  await files.makeDirectory(directory);
  const cached = await findCached(directory, uri);
  if (cached) return cached;

  const target = `${directory}${getCacheName(uri)}${getExtension(getNameWithExtension(uri))}`;
  if (!(await fetchTo(target, uri))) return uri;
  const path = await shrink(target);
  const isReplacement = !!oldUri && getCacheName(oldUri) !== getCacheName(uri);
  if (isReplacement && uri.startsWith('http')) {
    void forget(directory, oldUri).catch(() => undefined);
  }
  return path;
}

/**
 * Makes an avatar one that the widget can show, and answers the reference to give it. The
 * picture that it replaces leaves the cache. Whatever goes wrong, the widget gets `uri`.
 */
export async function processWidgetAvatarUri(uri: string, oldUri?: string): Promise<string> {
  const directory = widgetHost.cacheDirectory;
  const isRemote = uri.startsWith('http');
  const isUnreadableFile = uri.startsWith('file://') && !widgetHost.readsAppFiles;
  if (!directory || !(isRemote || isUnreadableFile)) return uri;
  try {
    return await cacheAvatar(directory, uri, oldUri);
  } catch {
    return uri;
  }
}

/** A role's avatar as an address, a file path or one of the pictures that the widget has. */
export async function processAvatar(avatar: string | number | undefined): Promise<string> {
  if (!avatar || typeof avatar !== 'string') return 'icon';
  if (avatar.startsWith('http')) return avatar;
  const path = (await checkLocalImage(avatar)) && getLocalFilePrefix(avatar);
  return path || 'default_avatar';
}

const MOST_PREPARED = 5;

/** Prepares the first few avatars of a list, so that the widget finds them ready. */
export function cacheContactsAvatars(contacts: { avatar?: string | number }[]): void {
  const avatars = new Set(contacts.map((contact) => contact.avatar));
  for (const avatar of [...avatars].slice(0, MOST_PREPARED)) {
    if (typeof avatar === 'string' && avatar) void processWidgetAvatarUri(avatar);
  }
}
