import { isWeb } from '@/platform/device';
import { isWebUrl } from '@/ui/kit';

/**
 * Returns the URL if it is safe to load, and undefined otherwise. Links can come from anyone, so
 * only web pages are allowed, and in browsers also paths on the app's own server.
 */
export function getAllowedUrl(url = ''): string | undefined {
  const isOwnPage = isWeb && url.startsWith('/');
  return isWebUrl(url) || isOwnPage ? url : undefined;
}
