import { settings } from '@/platform/settings';

/** Where a stored object is read from. An address that is whole already stays as it is. */
export const storedObjectUrl = (key: string): string =>
  /^(https?|file):/i.test(key) ? key : settings.storageUrl + key.replace(/^\/+/, '');
