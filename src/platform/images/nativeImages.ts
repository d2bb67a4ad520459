import { manipulateAsync, SaveFormat, type Action } from 'expo-image-manipulator';
import { Image } from 'react-native';
import type { DrawnImage, DrawnPicture } from './drawnPicture';
import { onWhite } from './onWhite';
import type { CropOptions, PixelSize, TargetSize } from './types';

export const getPixelSize = (uri: string): Promise<PixelSize> => Image.getSize(uri);

const toDrawn = ({ uri, width, height }: { uri: string } & PixelSize): DrawnImage => ({
  uri: uri as DrawnPicture,
  width,
  height,
});

const drawJpeg = (uri: string, actions: Action[], quality: number): Promise<DrawnImage> =>
  onWhite(uri, async (source) =>
    toDrawn(await manipulateAsync(source, actions, { compress: quality, format: SaveFormat.JPEG })),
  );

/** Writes the picture at a new size into a JPEG file of its own and answers where that is. */
export const resizeToJpeg = async (
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<DrawnPicture> => (await drawJpeg(uri, [{ resize: size }], quality)).uri;

/** Writes a part of the picture into a JPEG file of its own. */
export function cropToJpeg(uri: string, { area, size, quality }: CropOptions): Promise<DrawnImage> {
  const actions: Action[] = [];
  if (area) actions.push({ crop: area });
  if (size) actions.push({ resize: size });
  return drawJpeg(uri, actions, quality);
}

/** Writes the whole picture at a new size into a PNG file of its own, which stays transparent. */
export const redrawAsPng = async (uri: string, size: PixelSize): Promise<DrawnImage> =>
  toDrawn(await manipulateAsync(uri, [{ resize: size }], { format: SaveFormat.PNG }));

/** The system clears its folder of temporary files by itself. */
export function releaseImage(_uri: string): void {}
