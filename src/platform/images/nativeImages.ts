import { manipulateAsync, SaveFormat, type Action, type SaveOptions } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
import { processImageOnWhiteBackground } from './processImageOnWhiteBackground';
import type { CropOptions, RectangleInPixels, SizeInPixels, TargetSize } from './types';

export const getSizeInPixels = (uri: string): Promise<SizeInPixels> => Image.getSize(uri);

interface ImageChanges {
  /** The part of the image to keep. */
  area?: RectangleInPixels;
  size?: TargetSize | SizeInPixels;
}

/** Crops an image, then resizes it, and writes the result to a new file. */
async function cropAndResizeImage(
  uri: string,
  { area, size }: ImageChanges,
  options: SaveOptions,
): Promise<MetadataFreeImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  // This function is deprecated, but unlike the newer ones, it frees the image's memory by itself.
  const { width, height, ...file } = await manipulateAsync(uri, actions, options);
  // The cast is safe: `MetadataFreeImageUri` stands for images without camera metadata, such as the
  // location, and the library writes only the pixels to the new file.
  return { uri: file.uri as MetadataFreeImageUri, width, height };
}

const cropAndResizeToJpeg = (
  uri: string,
  changes: ImageChanges,
  quality: number,
): Promise<MetadataFreeImage> =>
  processImageOnWhiteBackground(uri, (opaqueUri) =>
    cropAndResizeImage(opaqueUri, changes, { compress: quality, format: SaveFormat.JPEG }),
  );

export const resizeToJpeg = (
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<MetadataFreeImage> => cropAndResizeToJpeg(uri, { size }, quality);

export const cropToJpeg = (
  uri: string,
  { quality, ...changes }: CropOptions,
): Promise<MetadataFreeImage> => cropAndResizeToJpeg(uri, changes, quality);

export const convertToMetadataFreePng = (
  uri: string,
  size: SizeInPixels,
): Promise<MetadataFreeImage> => cropAndResizeImage(uri, { size }, { format: SaveFormat.PNG });

/** Does nothing, because the system deletes temporary files automatically. */
export function revokeBrowserImageUrl(_uri: string): void {}
