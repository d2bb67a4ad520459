import { settings } from '@/platform/settings';

/**
 * Returns the URL of a stored file. If `key` is already a complete URL, returns `key` unchanged.
 */
const buildStoredFileUrl = (host: string, key: string): string =>
  /^(https?|file):/i.test(key) ? key : host + key.replace(/^\/+/, '');

/**
 * Returns the URL of an uploaded file, such as an image. Sounds are on another server (see
 * `getStoredSoundUrl`).
 */
export const getStoredFileUrl = (key: string): string =>
  buildStoredFileUrl(settings.storageUrl, key);

export const getStoredSoundUrl = (key: string): string =>
  buildStoredFileUrl(settings.mediaUrl, key);
