import { files } from '../files';
import { settings } from '../settings';

/** Where the storage keeps what roles say. */
const SPEECH_FOLDER = 'tascal/tts/';
const SOUND = /^[^/]+\.(aac|m4a|mp3|mp4|wav|ogg|opus|webm)$/i;

/** The storage may be reached at several addresses, and what roles say begins here in all. */
const cutToSpeech = (path: string): string => path.slice(Math.max(0, path.indexOf(SPEECH_FOLDER)));

/** The path under which the storage knows an address; empty for what is no address. */
export function getAudioPathname(address: string): string {
  if (address.startsWith(settings.mediaUrl)) return address.slice(settings.mediaUrl.length);
  try {
    return cutToSpeech(new URL(address).pathname.replace(/^\//, ''));
  } catch {
    return '';
  }
}

export const getTtsPathName = (path: string): string =>
  path.includes(SPEECH_FOLDER) ? cutToSpeech(path) : SPEECH_FOLDER + path;

export const checkLocalFileExists = async (uri: string): Promise<boolean> =>
  (await files.getInfo(uri)).exists;

/** Milliseconds after which what is there counts as whole. */
const ASK_FOR = 5000;

/** Older builds for Android kept the piece that had come before a line broke. */
async function isWhole(uri: string, url: string): Promise<boolean> {
  const { exists, size } = await files.getInfo(uri);
  if (!exists) return false;
  const end = new AbortController();
  const timer = setTimeout(() => end.abort(), ASK_FOR);
  const answer = await fetch(url, { method: 'HEAD', signal: end.signal }).catch(() => undefined);
  clearTimeout(timer);
  const length = answer?.ok && answer.headers.get('content-length');
  return !length || Number(length) === size;
}

/** Fetches a stored sound once and answers where it is on the device, or nothing. */
export async function downloadFile(path: string): Promise<string | undefined> {
  const name = path.split('?')[0]?.split('/').pop();
  if (!name) return undefined;
  const uri = files.documentsDirectory + name;
  const url = settings.mediaUrl.replace(/\/$/, '') + '/' + path.replace(/^\/+/, '');
  // What is stored under a path never changes.
  if (await isWhole(uri, url)) return uri;
  const { status } = await files.download(url, uri);
  return status >= 200 && status < 300 ? uri : undefined;
}

/** Deletes a sound of the app. Messages name their files, so that nothing else may go with them. */
export async function deleteLocalFile(uri: string): Promise<void> {
  const { documentsDirectory } = files;
  // An update of the app may have moved it since it was noted.
  const address = uri.startsWith(documentsDirectory) ? uri : files.toLoadableUri(uri);
  const isOwnSound =
    address.startsWith(documentsDirectory) && SOUND.test(address.slice(documentsDirectory.length));
  if (isOwnSound) await files.delete(address);
}
