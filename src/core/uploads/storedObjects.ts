import { settings } from '@/platform/settings';

/** Where stored pictures, and stored sounds, are read from, followed by their key. */
export const QINIU_URLS = settings.storageUrl;
export const QINIU_MEDIA_URLS = settings.mediaUrl;

export const buildQiniuUrl = (key: string): string => QINIU_URLS + key;

/** What stands behind the last point of a path or an address. */
export const getFileExtension = (path: string | null | undefined): string =>
  path?.split('.').pop() ?? '';
