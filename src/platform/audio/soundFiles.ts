import { files } from '../files';
import { settings } from '../settings';

/*
 * Messages refer to a sound by its URL, by its path in the server's storage, or by its URI on this
 * device. The three types below only show which of these a function takes.
 */

/** The URL of a sound on the server, or on a proxy in front of the storage. */
type SoundUrl = string;
/** A path in the server's storage, without a slash at the start: "tascal/tts/a.wav". */
type StoragePath = string;
/** The URI of a sound file in the documents folder of this device. */
type LocalUri = string;

/** The folder of the server's storage with the generated voice messages of roles. */
const SPEECH_FOLDER = 'tascal/tts/';
const SOUND_FILE_NAME_PATTERN = /^[^/]+\.(aac|m4a|mp3|mp4|wav|ogg|opus|webm)$/i;
const SIZE_REQUEST_TIMEOUT_MS = 5000;

/**
 * Removes everything before `SPEECH_FOLDER`. Proxies in front of the storage add different prefixes
 * to its paths.
 */
const removeProxyPrefix = (path: string): string =>
  path.slice(Math.max(0, path.indexOf(SPEECH_FOLDER)));

/** Converts the URL of a sound to its storage path. Returns "" for an invalid URL. */
export function getAudioPathname(url: SoundUrl): StoragePath {
  if (url.startsWith(settings.mediaUrl)) return url.slice(settings.mediaUrl.length);
  try {
    return removeProxyPrefix(new URL(url).pathname.replace(/^\//, ''));
  } catch {
    return '';
  }
}

/**
 * Returns the storage path of a generated voice message. `path` may be only its file name, or
 * contain the prefix of a proxy.
 */
export const getTtsPathName = (path: string): StoragePath =>
  path.includes(SPEECH_FOLDER) ? removeProxyPrefix(path) : SPEECH_FOLDER + path;

export async function checkLocalFileExists(uri: LocalUri): Promise<boolean> {
  const { exists } = await files.getInfo(uri);
  return exists;
}

/**
 * Returns the size of a file on the server, or undefined if the server does not send it in time.
 */
async function fetchFileSize(url: SoundUrl): Promise<number | undefined> {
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
 * Whether a sound is completely on the device. Older Android builds kept an incomplete file if the
 * connection broke, so this compares the file's size with that on the server. The content cannot
 * differ, because files in the storage never change. If the server does not respond, any local file
 * counts as complete.
 */
async function isCompletelyDownloaded(uri: LocalUri, url: SoundUrl): Promise<boolean> {
  const { exists, size } = await files.getInfo(uri);
  if (!exists) return false;
  const expectedSize = await fetchFileSize(url);
  return expectedSize === undefined || expectedSize === size;
}

/**
 * Downloads a sound from the server's storage, unless it is already on the device. Resolves to its
 * local URI, or to undefined if the server rejects the request. Rejects if the download fails. Even
 * if the sound is on the device, this can take some seconds, because it first asks the server for
 * the size of the sound.
 */
export async function downloadFile(path: StoragePath): Promise<LocalUri | undefined> {
  const name = path.split('?')[0]?.split('/').pop();
  if (!name) return undefined;
  const uri = files.documentsDirectory + name;
  const url = settings.mediaUrl.replace(/\/$/, '') + '/' + path.replace(/^\/+/, '');
  const isDownloaded = await isCompletelyDownloaded(uri, url);
  if (isDownloaded) return uri;
  const { status } = await files.download(url, uri);
  return status >= 200 && status < 300 ? uri : undefined;
}

/**
 * Deletes a local sound file. The URI comes from a message, so this function must not delete any
 * other file. It does nothing unless the sound is directly in the documents folder.
 */
export async function deleteLocalFile(uri: LocalUri): Promise<void> {
  const { documentsDirectory } = files;
  // On iPhones, each update of the app changes the path of the documents folder, so correct an old
  // URI.
  const currentUri = uri.startsWith(documentsDirectory) ? uri : files.toLoadableUri(uri);
  const isOwnSound =
    currentUri.startsWith(documentsDirectory) &&
    SOUND_FILE_NAME_PATTERN.test(currentUri.slice(documentsDirectory.length));
  if (isOwnSound) await files.delete(currentUri);
}
