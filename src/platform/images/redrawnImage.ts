import type { CroppedImage } from './types';

declare const isDrawnByApp: unique symbol;

/**
 * The address of an image file that the app has drawn itself. Such a file contains no camera metadata,
 * for example the location, so it can be uploaded.
 */
export type RedrawnImageUri = string & { readonly [isDrawnByApp]: true };

export interface RedrawnImage extends CroppedImage {
  uri: RedrawnImageUri;
}
