import type { CroppedImage } from './types';

declare const isImageFreeOfMetadata: unique symbol;

/**
 * The URI of an image file without camera metadata, such as the location. All uploads of images
 * require this type, to protect the user's privacy.
 */
export type MetadataFreeImageUri = string & { readonly [isImageFreeOfMetadata]: true };

export interface MetadataFreeImage extends CroppedImage {
  uri: MetadataFreeImageUri;
}
