import { manipulateAsync, SaveFormat, type Action, type ImageResult } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
import { withWhiteBackground } from './withWhiteBackground';
import type { CropOptions, SizeInPixels, TargetSize } from './types';

export const getSizeInPixels = (uri: string): Promise<SizeInPixels> => Image.getSize(uri);

/**
 * Marks the image as free of camera metadata, such as the location. This is safe, because the
 * library has written a new file without metadata.
 */
const toDrawnImage = ({ uri, width, height }: ImageResult): MetadataFreeImage => ({
  uri: uri as MetadataFreeImageUri,
  width,
  height,
});

const drawJpeg = (uri: string, actions: Action[], quality: number): Promise<MetadataFreeImage> =>
  withWhiteBackground(uri, async (opaqueUri) => {
    const result = await manipulateAsync(opaqueUri, actions, {
      compress: quality,
      format: SaveFormat.JPEG,
    });
    return toDrawnImage(result);
  });

export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<MetadataFreeImageUri> {
  const image = await drawJpeg(uri, [{ resize: size }], quality);
  return image.uri;
}

export function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<MetadataFreeImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  return drawJpeg(uri, actions, quality);
}

/** Resizes an image into a new PNG file, which keeps its transparency. */
export async function convertToMetadataFreePng(
  uri: string,
  size: SizeInPixels,
): Promise<MetadataFreeImage> {
  const result = await manipulateAsync(uri, [{ resize: size }], { format: SaveFormat.PNG });
  return toDrawnImage(result);
}

/** Does nothing, because the system deletes temporary files automatically. */
export function revokeBrowserImageUrl(_uri: string): void {}
