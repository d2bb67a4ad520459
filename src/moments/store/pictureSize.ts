import type { MomentItem } from '@/model';
import type { PixelSize } from '@/platform/images';
import { isWebAddress } from './keepPicture';
import { changeMoment } from './momentList';

/**
 * Adds the size to the URL of an image, as in "snow.jpg#1600x1200". With the size, the feed has its
 * final layout before the image has loaded, also on other devices.
 */
export const withPictureSize = (address: string, { width, height }: PixelSize): string =>
  `${address}#${Math.round(width)}x${Math.round(height)}`;

export function readPictureSize(image = ''): PixelSize | undefined {
  const [width = 0, height = 0] = (/#(\d+)x(\d+)$/.exec(image) ?? []).slice(1).map(Number);
  return width && height ? { width, height } : undefined;
}

/**
 * Adds the size to the image of a moment after it has loaded. Moments of old versions do not have
 * it.
 */
export function keepPictureSize({ id, image }: MomentItem, size: PixelSize): void {
  if (!image || !isWebAddress(image) || readPictureSize(image)) return;
  const sized = withPictureSize(image, size);
  if (readPictureSize(sized)) changeMoment(id, () => ({ image: sized }));
}
