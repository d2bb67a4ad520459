import { files } from '../files';
import { settings } from '../settings';

/*
 * Messages refer to a sound in three ways. The names of the parameters say which one a function
 * takes:
 *
 * - `url`: its URL on the server, or on a proxy in front of the server's storage
 * - `storagePath`: its path in the server's storage, without a slash at the start, such as
 *   "tascal/tts/a.wav"
 * - `localUri`: the URI of its file in the documents folder of this device
 */

/** The folder in the server's storage that contains the generated voice messages of roles. */
const SPEECH_FOLDER = 'tascal/tts/';
const SOUND_FILE_NAME_PATTERN = /^[^/]+\.(aac|m4a|mp3|mp4|wav|ogg|opus|webm)$/i;
const SIZE_REQUEST_TIMEOUT_MS = 5000;

/**
 * Removes everything before `SPEECH_FOLDER`. Proxies in front of the storage add different prefixes
 * to its paths.
 */
const removeProxyPrefix = (path: string): string =>
  path.slice(Math.max(0, path.indexOf(SPEECH_FOLDER)));

const removeLeadingSlashes = (path: string): string => path.replace(/^\/+/, '');

/**
 * Returns the storage path of a sound, or "" if `url` is invalid. If `url` begins with `mediaUrl`,
 * the path includes the query, because `downloadFile` needs the query.
 */
export function getAudioPathname(url: string): string {
  // Remove the whole `mediaUrl`, including its folders. If it is "https://a.com/media", the storage
  // path of "https://a.com/media/b.wav" is "b.wav".
  const { mediaUrl } = settings;
  if (url.startsWith(mediaUrl)) return removeLeadingSlashes(url.slice(mediaUrl.length));
  try {
    return removeProxyPrefix(removeLeadingSlashes(new URL(url).pathname));
  } catch {
    return '';
  }
}

/**
 * Returns the storage path of a generated voice message. Stored messages contain paths such as
 * "a.wav" and "proxy/tascal/tts/a.wav", which both become "tascal/tts/a.wav".
 */
export const getTtsPathName = (nameOrPath: string): string =>
  nameOrPath.includes(SPEECH_FOLDER) ? removeProxyPrefix(nameOrPath) : SPEECH_FOLDER + nameOrPath;

export async function checkLocalFileExists(localUri: string): Promise<boolean> {
  const { exists } = await files.getInfo(localUri);
  return exists;
}

/**
 * Returns the size of a file on the server, or undefined if the server does not send it in time.
 */
async function fetchFileSize(url: string): Promise<number | undefined> {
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
 * Whether the whole sound is on the device. Compares the sizes, because older Android builds kept
 * incomplete files after a lost connection.
 */
async function isCompletelyDownloaded(localUri: string, url: string): Promise<boolean> {
  const { exists, size } = await files.getInfo(localUri);
  if (!exists) return false;
  const expectedSize = await fetchFileSize(url);
  return expectedSize === undefined || expectedSize === size;
}

/**
 * Downloads a sound if necessary. Resolves to its local URI, or to undefined if the server refuses
 * the download. Rejects if the connection fails. Call this only if the message has no `localUri`,
 * because this function always sends a request.
 */
export async function downloadFile(storagePath: string): Promise<string | undefined> {
  // The names of sounds are unique, so local files need no folders.
  const name = storagePath.split('?')[0]?.split('/').pop();
  if (!name) return undefined;
  const localUri = files.documentsDirectory + name;
  // Stored messages may contain a path with a slash at the start.
  const url = settings.mediaUrl.replace(/\/$/, '') + '/' + removeLeadingSlashes(storagePath);
  const isDownloaded = await isCompletelyDownloaded(localUri, url);
  if (isDownloaded) return localUri;
  // If the server refuses the download, `files.download` writes no file.
  const { status } = await files.download(url, localUri);
  return status >= 200 && status < 300 ? localUri : undefined;
}

/**
 * Deletes a sound file in the documents folder. Ignores all other URIs, so that a message with a
 * wrong URI cannot delete other files.
 */
export async function deleteLocalFile(localUri: string): Promise<void> {
  const { documentsDirectory } = files;
  // On iPhones, each update of the app changes the path of the documents folder, so correct an old
  // URI.
  const currentUri = localUri.startsWith(documentsDirectory)
    ? localUri
    : files.toLoadableUri(localUri);
  const isOwnSound =
    currentUri.startsWith(documentsDirectory) &&
    SOUND_FILE_NAME_PATTERN.test(currentUri.slice(documentsDirectory.length));
  if (isOwnSound) await files.delete(currentUri);
}
