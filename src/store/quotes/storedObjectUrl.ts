import { settings } from '@/platform/settings';

/** An address that is whole already stays as it is. */
const readFrom = (host: string, key: string): string =>
  /^(https?|file):/i.test(key) ? key : host + key.replace(/^\/+/, '');

/** Where a stored picture is read from. */
export const storedObjectUrl = (key: string): string => readFrom(settings.storageUrl, key);

/** Where a stored sound is read from. */
export const storedSoundUrl = (key: string): string => readFrom(settings.mediaUrl, key);
