import { drawJpeg, loadImage } from '../images/canvasImages';
import type { DrawnPicture } from '../images/drawnPicture';
import type { CaptureOptions, PictureSource } from './types';

/** Pixels per point: as sharp as on a phone, whatever screen the browser has. */
const DENSITY = 3;

/** The bundler gives a browser an object for each picture of the bundle. */
const toAddress = (source: PictureSource | { uri: string }): string =>
  typeof source === 'object' ? source.uri : String(source);

/** The middle of the picture, in the proportions of its place. */
function cutOut({ naturalWidth, naturalHeight }: HTMLImageElement, proportions: number) {
  const width = Math.min(naturalWidth, naturalHeight * proportions);
  const height = width / proportions;
  const left = (naturalWidth - width) / 2;
  const top = (naturalHeight - height) / 2;
  return [left, top, width, height] as const;
}

/**
 * Makes a square view a JPEG and answers its address. A browser cannot read what it shows, so the
 * view's pictures are drawn once more.
 */
export async function captureView({
  pictures,
  standIn,
  size,
  quality,
}: CaptureOptions): Promise<DrawnPicture> {
  const images = await Promise.all(
    pictures.map(({ source }) =>
      loadImage(toAddress(source)).catch(() => loadImage(toAddress(standIn))),
    ),
  );
  const edge = size * DENSITY;
  const address = await drawJpeg({ width: edge, height: edge }, quality, (context) =>
    pictures.forEach(({ left, top, width, height }, index) => {
      const image = images[index]!;
      const place = [left, top, width, height].map((part) => part * edge) as Place;
      context.drawImage(image, ...cutOut(image, width / height), ...place);
    }),
  );
  return `${address}#view.jpg` as DrawnPicture;
}

type Place = [left: number, top: number, width: number, height: number];

export type * from './types';
