import { isWeb } from '@/platform/device';
import { isWebAddress } from '@/ui/kit';

/**
 * Returns the URL if it is safe to load, or undefined. Anybody can write a link with any URL, so
 * only web pages are allowed, and in browsers also paths on the app's own server.
 */
export function getAllowedAddress(url = ''): string | undefined {
  const isOwnPage = isWeb && url.startsWith('/');
  return isWebAddress(url) || isOwnPage ? url : undefined;
}
