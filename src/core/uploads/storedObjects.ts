import { settings } from '@/platform/settings';

/** The base URL of images in Qiniu, the file storage. The key of an image is appended to it. */
export const QINIU_URLS = settings.storageUrl;
/** The base URL of sounds in the file storage. The key of a sound is appended to it. */
export const QINIU_MEDIA_URLS = settings.mediaUrl;

/** Returns the URL of an uploaded image from its key in the file storage. */
export const buildQiniuUrl = (key: string): string => QINIU_URLS + key;

/** Returns the key of a sound in the file storage. `url` can also be the key itself. */
export function getSoundKey(url: string): string {
  const key = url.startsWith(QINIU_MEDIA_URLS) ? url.slice(QINIU_MEDIA_URLS.length) : url;
  return key.replace(/^\/+/, '');
}

/** Returns the text after the last dot, or the whole text if it has no dot. */
export const getFileExtension = (path: string | null | undefined): string =>
  path?.split('.').pop() ?? '';
