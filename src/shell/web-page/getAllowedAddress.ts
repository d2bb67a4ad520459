import { isWeb } from '@/platform/device';
import { isWebAddress } from '@/ui/kit';

/**
 * Returns the address if it is safe to load, or undefined. Anybody can write a link with any
 * address, so only web pages are allowed, and in browsers also paths on the app's own server.
 */
export function getAllowedAddress(address = ''): string | undefined {
  const isOwnPage = isWeb && address.startsWith('/');
  return isWebAddress(address) || isOwnPage ? address : undefined;
}
