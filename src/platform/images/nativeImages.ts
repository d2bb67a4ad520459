import { manipulateAsync, SaveFormat } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { PixelSize, TargetSize } from './types';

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
