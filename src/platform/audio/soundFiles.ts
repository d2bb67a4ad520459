import { files } from '../files';
import { getSoundUrl } from './soundPaths';

const SOUND_FILE_NAME_PATTERN = /^[^/]+\.(aac|m4a|mp3|mp4|wav|ogg|opus|webm)$/i;
const SIZE_REQUEST_TIMEOUT_MS = 5000;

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
 * Downloads a sound if necessary. Resolves to the URI of its file, or to undefined if the server
 * refuses the download. Rejects if the connection fails. Call this only if the message has no local
 * file, because this function always sends a request.
 *
 * @param path The path of the sound in the server's storage, from `getSoundPath` or
 * `getSpeechPath`.
 */
export async function downloadSound(path: string): Promise<string | undefined> {
  // The names of sounds are unique, so local files need no folders.
  const name = path.split('?')[0]?.split('/').pop();
  if (!name) return undefined;
  const localUri = files.documentsDirectory + name;
  const url = getSoundUrl(path);
  const isDownloaded = await isCompletelyDownloaded(localUri, url);
  if (isDownloaded) return localUri;
  // This writes only complete files, so two downloads of the same sound do no harm.
  const { status } = await files.download(url, localUri);
  return status >= 200 && status < 300 ? localUri : undefined;
}

/**
 * Deletes a sound file in the documents folder. Ignores all other URIs, so that a message with a
 * wrong URI cannot delete other files.
 */
export async function deleteSoundFile(localUri: string): Promise<void> {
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
