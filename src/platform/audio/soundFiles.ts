import { files } from '../files';
import { settings } from '../settings';

/** The folder of the server's storage with the generated voice messages of roles. */
const SPEECH_FOLDER = 'tascal/tts/';
const SOUND_FILE_NAME = /^[^/]+\.(aac|m4a|mp3|mp4|wav|ogg|opus|webm)$/i;
const SIZE_REQUEST_TIMEOUT_MS = 5000;

/**
 * Removes everything before `SPEECH_FOLDER`. Proxies in front of the storage add different prefixes
 * to its paths.
 */
const removeProxyPrefix = (path: string): string =>
  path.slice(Math.max(0, path.indexOf(SPEECH_FOLDER)));

/** Returns the path of a sound in the server's storage, or "" for an invalid address. */
export function getAudioPathname(address: string): string {
  if (address.startsWith(settings.mediaUrl)) return address.slice(settings.mediaUrl.length);
  try {
    return removeProxyPrefix(new URL(address).pathname.replace(/^\//, ''));
  } catch {
    return '';
  }
}

/** Returns the storage path of a generated voice message. `path` may be only its file name. */
export const getTtsPathName = (path: string): string =>
  path.includes(SPEECH_FOLDER) ? removeProxyPrefix(path) : SPEECH_FOLDER + path;

export async function checkLocalFileExists(uri: string): Promise<boolean> {
  const { exists } = await files.getInfo(uri);
  return exists;
}

/** Returns the size of a file on the server, or undefined if the server does not send it in time. */
async function fetchSize(url: string): Promise<number | undefined> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), SIZE_REQUEST_TIMEOUT_MS);
  try {
    const response = await fetch(url, { method: 'HEAD', signal: controller.signal });
    const length = response.ok ? response.headers.get('content-length') : null;
    return length ? Number(length) : undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}

/**
 * Whether a sound was downloaded completely. Older Android builds kept the first part of a file when
 * the connection broke. Without a response from the server, any local file counts as complete.
 */
async function isDownloaded(uri: string, url: string): Promise<boolean> {
  const { exists, size } = await files.getInfo(uri);
  if (!exists) return false;
  const expectedSize = await fetchSize(url);
  return expectedSize === undefined || expectedSize === size;
}

/**
 * Downloads a sound from the server's storage, unless it is already on the device. Returns its local
 * address, or undefined if the server refuses.
 */
export async function downloadFile(path: string): Promise<string | undefined> {
  const name = path.split('?')[0]?.split('/').pop();
  if (!name) return undefined;
  const uri = files.documentsDirectory + name;
  const url = settings.mediaUrl.replace(/\/$/, '') + '/' + path.replace(/^\/+/, '');
  // The file under a storage path never changes, so a local copy stays valid.
  const hasCopy = await isDownloaded(uri, url);
  if (hasCopy) return uri;
  const { status } = await files.download(url, uri);
  return status >= 200 && status < 300 ? uri : undefined;
}

/**
 * Deletes a local sound file. The address comes from a message, so anything but a sound directly in
 * the documents folder is left alone.
 */
export async function deleteLocalFile(uri: string): Promise<void> {
  const { documentsDirectory } = files;
  // On iPhones, the documents folder has another path after each update of the app.
  const address = uri.startsWith(documentsDirectory) ? uri : files.toLoadableUri(uri);
  const isOwnSound =
    address.startsWith(documentsDirectory) &&
    SOUND_FILE_NAME.test(address.slice(documentsDirectory.length));
  if (isOwnSound) await files.delete(address);
}
