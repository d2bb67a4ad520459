import type { MomentItem } from '@/model';
import type { PixelSize } from '@/platform/images';
import { isWebAddress } from './keepPicture';
import { changeMoment } from './momentList';

/**
 * A picture's address ends with its size, as in "snow.jpg#1600x1200", so that a feed has its place
 * before the picture comes, on every device that has the moment.
 */
export const withPictureSize = (address: string, { width, height }: PixelSize): string =>
  `${address}#${Math.round(width)}x${Math.round(height)}`;

export function readPictureSize(image = ''): PixelSize | undefined {
  const [width = 0, height = 0] = (/#(\d+)x(\d+)$/.exec(image) ?? []).slice(1).map(Number);
  return width && height ? { width, height } : undefined;
}

/** Moments of earlier versions learn the size when their picture is first shown. */
export function keepPictureSize({ id, image }: MomentItem, size: PixelSize): void {
  if (!image || !isWebAddress(image) || readPictureSize(image)) return;
  const sized = withPictureSize(image, size);
  if (readPictureSize(sized)) changeMoment(id, () => ({ image: sized }));
}
