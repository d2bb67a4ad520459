import { isWeb } from '@/platform/device';
import { isWebUrl } from '@/ui/kit';

/**
 * Returns the URL if it is safe to load, or undefined. Links can come from anyone, so allows only
 * web pages, and in browsers also paths on the app's own server.
 */
export function getAllowedUrl(url = ''): string | undefined {
  const isOwnPage = isWeb && url.startsWith('/');
  return isWebUrl(url) || isOwnPage ? url : undefined;
}
