import { manipulateAsync, SaveFormat, type Action, type ImageResult } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
import { processImageOnWhiteBackground } from './processImageOnWhiteBackground';
import type { CropOptions, SizeInPixels, TargetSize } from './types';

export const getSizeInPixels = (uri: string): Promise<SizeInPixels> => Image.getSize(uri);

/**
 * Marks the image as free of camera metadata, such as the location. This is safe, because the
 * library has written a new file without metadata.
 */
const markAsMetadataFreeImage = ({ uri, width, height }: ImageResult): MetadataFreeImage => ({
  uri: uri as MetadataFreeImageUri,
  width,
  height,
});

const editImageAndEncodeAsJpeg = (
  uri: string,
  actions: Action[],
  quality: number,
): Promise<MetadataFreeImage> =>
  processImageOnWhiteBackground(uri, async (opaqueUri) => {
    const result = await manipulateAsync(opaqueUri, actions, {
      compress: quality,
      format: SaveFormat.JPEG,
    });
    return markAsMetadataFreeImage(result);
  });

export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<MetadataFreeImageUri> {
  const image = await editImageAndEncodeAsJpeg(uri, [{ resize: size }], quality);
  return image.uri;
}

export function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<MetadataFreeImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  return editImageAndEncodeAsJpeg(uri, actions, quality);
}

/** Resizes an image into a new PNG file, which keeps its transparency. */
export async function convertToMetadataFreePng(
  uri: string,
  size: SizeInPixels,
): Promise<MetadataFreeImage> {
  const result = await manipulateAsync(uri, [{ resize: size }], { format: SaveFormat.PNG });
  return markAsMetadataFreeImage(result);
}

/** Does nothing, because the system deletes temporary files automatically. */
export function revokeBrowserImageUrl(_uri: string): void {}
