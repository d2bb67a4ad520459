import { isWeb } from '@/platform/device';
import { isWebAddress } from '@/ui/kit';

/**
 * What the page view may load for the address of a route, which anybody can put into a link:
 * web pages only, in the browser also those of the server that the app came from.
 */
export function toPageAddress(address = ''): string | undefined {
  const isOwnPage = isWeb && address.startsWith('/');
  return isWebAddress(address) || isOwnPage ? address : undefined;
}
