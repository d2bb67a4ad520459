import { manipulateAsync, SaveFormat, type Action } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { CroppedImage, CropOptions, PixelSize, TargetSize } from './types';

export const getPixelSize = (uri: string): Promise<PixelSize> => Image.getSize(uri);

/** Writes the picture at a new size into a JPEG file of its own and answers where that is. */
export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<string> {
  const { uri: result } = await manipulateAsync(uri, [{ resize: size }], {
    compress: quality,
    format: SaveFormat.JPEG,
  });
  return result;
}

/** Writes a part of the picture into a JPEG file of its own. */
export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<CroppedImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  const { width, height, ...result } = await manipulateAsync(uri, actions, {
    compress: quality,
    format: SaveFormat.JPEG,
  });
  return { uri: result.uri, width, height };
}

/** Writes the whole picture at a new size into a PNG file of its own, which stays transparent. */
export async function redrawAsPng(uri: string, size: PixelSize): Promise<CroppedImage> {
  const { width, height, ...result } = await manipulateAsync(uri, [{ resize: size }], {
    format: SaveFormat.PNG,
  });
  return { uri: result.uri, width, height };
}

/** The system clears its folder of temporary files by itself. */
export function releaseImage(_uri: string): void {}
