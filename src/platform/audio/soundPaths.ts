import { settings } from '../settings';

/*
 * A path says where the server's storage keeps a sound, for example "tascal/tts/a.wav". It has no
 * slash at the start.
 */

/** The folder in the server's storage that contains the generated voice messages of roles. */
const SPEECH_FOLDER = 'tascal/tts/';

/**
 * Removes everything before `SPEECH_FOLDER`. Proxies in front of the storage add different prefixes
 * to its paths.
 */
const removeProxyPrefix = (path: string): string =>
  path.slice(Math.max(0, path.indexOf(SPEECH_FOLDER)));

const removeLeadingSlashes = (path: string): string => path.replace(/^\/+/, '');

/**
 * Returns the path of a sound, or "" if `url` is invalid. If `url` begins with `mediaUrl`, the path
 * includes the query, because `downloadSound` needs the query.
 */
export function getSoundPath(url: string): string {
  // Remove the whole `mediaUrl`, including its folders. If it is "https://a.com/media", the path of
  // "https://a.com/media/b.wav" is "b.wav".
  const { mediaUrl } = settings;
  if (url.startsWith(mediaUrl)) return removeLeadingSlashes(url.slice(mediaUrl.length));
  try {
    return removeProxyPrefix(removeLeadingSlashes(new URL(url).pathname));
  } catch {
    return '';
  }
}

/**
 * Returns the path of a generated voice message. Stored messages contain texts such as "a.wav" and
 * "proxy/tascal/tts/a.wav", which both become "tascal/tts/a.wav".
 */
export const getSpeechPath = (nameOrPath: string): string =>
  nameOrPath.includes(SPEECH_FOLDER) ? removeProxyPrefix(nameOrPath) : SPEECH_FOLDER + nameOrPath;

/** Returns the URL of a sound. `path` may begin with a slash, as in some stored messages. */
export const getSoundUrl = (path: string): string =>
  `${settings.mediaUrl.replace(/\/$/, '')}/${removeLeadingSlashes(path)}`;
