import { settings } from '@/platform/settings';

/** Returns the URL of a stored file. Keys that are complete URLs stay unchanged. */
const buildUrl = (host: string, key: string): string =>
  /^(https?|file):/i.test(key) ? key : host + key.replace(/^\/+/, '');

/** Returns the URL of an uploaded image. */
export const getStoredFileUrl = (key: string): string => buildUrl(settings.storageUrl, key);

/** Returns the URL of an uploaded sound. */
export const getStoredSoundUrl = (key: string): string => buildUrl(settings.mediaUrl, key);
