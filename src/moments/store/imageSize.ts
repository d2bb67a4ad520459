import type { MomentItem } from '@/model';
import type { SizeInPixels } from '@/platform/images';
import { isWebUrl } from './momentImages';
import { updateMoment } from './momentList';

/**
 * Adds the size to the URL of an image, as in "snow.jpg#1600x1200", so that all of the user's
 * devices know the size. The feed uses the size to reserve space before the image has loaded.
 */
export const appendSizeToUrl = (url: string, { width, height }: SizeInPixels): string =>
  `${url}#${Math.round(width)}x${Math.round(height)}`;

export function getImageSize(image = ''): SizeInPixels | undefined {
  const [width = 0, height = 0] = (/#(\d+)x(\d+)$/.exec(image) ?? []).slice(1).map(Number);
  return width && height ? { width, height } : undefined;
}

/**
 * Adds the size to the URL of a moment's image after the image has loaded. Moments from old
 * versions of the app lack the size.
 */
export function addMissingImageSize({ id, image }: MomentItem, size: SizeInPixels): void {
  if (!image || !isWebUrl(image) || getImageSize(image)) return;
  const imageWithSize = appendSizeToUrl(image, size);
  if (getImageSize(imageWithSize)) updateMoment(id, () => ({ image: imageWithSize }));
}
