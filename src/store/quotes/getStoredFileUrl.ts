import { settings } from '@/platform/settings';

/** Returns the URL of a stored file. Keys that are complete URLs stay unchanged. */
const buildStoredFileUrl = (host: string, key: string): string =>
  /^(https?|file):/i.test(key) ? key : host + key.replace(/^\/+/, '');

/**
 * Returns the URL of an uploaded file, such as an image. Sounds are on another server (see
 * `getStoredSoundUrl`).
 */
export const getStoredFileUrl = (key: string): string =>
  buildStoredFileUrl(settings.storageUrl, key);

/** Returns the URL of an uploaded sound. */
export const getStoredSoundUrl = (key: string): string =>
  buildStoredFileUrl(settings.mediaUrl, key);
