import type { CroppedImage } from './types';

declare const isImageFreeOfMetadata: unique symbol;

/**
 * The URI of an image file that the app has drawn itself. Such a file contains no camera metadata,
 * such as the location, so it can be uploaded. All uploads of images require this type.
 */
export type MetadataFreeImageUri = string & { readonly [isImageFreeOfMetadata]: true };

export interface MetadataFreeImage extends CroppedImage {
  uri: MetadataFreeImageUri;
}
