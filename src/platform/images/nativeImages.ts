import { manipulateAsync, SaveFormat, type Action } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { DrawnImage, DrawnPicture } from './drawnPicture';
import { putOnWhite } from './putOnWhite';
import type { CropOptions, PixelSize, TargetSize } from './types';

export const getPixelSize = (uri: string): Promise<PixelSize> => Image.getSize(uri);

/** Writes the picture at a new size into a JPEG file of its own and answers where that is. */
export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<DrawnPicture> {
  const { uri: result } = await manipulateAsync(await putOnWhite(uri), [{ resize: size }], {
    compress: quality,
    format: SaveFormat.JPEG,
  });
  return result as DrawnPicture;
}

/** Writes a part of the picture into a JPEG file of its own. */
export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<DrawnImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  const { width, height, ...result } = await manipulateAsync(await putOnWhite(uri), actions, {
    compress: quality,
    format: SaveFormat.JPEG,
  });
  return { uri: result.uri as DrawnPicture, width, height };
}

/** Writes the whole picture at a new size into a PNG file of its own, which stays transparent. */
export async function redrawAsPng(uri: string, size: PixelSize): Promise<DrawnImage> {
  const { width, height, ...result } = await manipulateAsync(uri, [{ resize: size }], {
    format: SaveFormat.PNG,
  });
  return { uri: result.uri as DrawnPicture, width, height };
}

/** The system clears its folder of temporary files by itself. */
export function releaseImage(_uri: string): void {}
