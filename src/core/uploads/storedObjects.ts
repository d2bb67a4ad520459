import { settings } from '@/platform/settings';

/** The base URLs of uploaded images and of uploaded sounds. Append the key of the file. */
export const QINIU_URLS = settings.storageUrl;
export const QINIU_MEDIA_URLS = settings.mediaUrl;

export const buildQiniuUrl = (key: string): string => QINIU_URLS + key;

/** Returns the text after the last dot, or the whole text if it has no dot. */
export const getFileExtension = (path: string | null | undefined): string =>
  path?.split('.').pop() ?? '';
