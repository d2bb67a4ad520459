import type { CroppedImage } from './types';

declare const drawnHere: unique symbol;

/**
 * Where a picture lies that this app has drawn. It has nothing of what a camera writes into a file,
 * such as the place, so that it may leave the device.
 */
export type DrawnPicture = string & { readonly [drawnHere]: true };

export interface DrawnImage extends CroppedImage {
  uri: DrawnPicture;
}
