import { createImageFileWithCanvas, loadImage } from '../images/browserImages';
import type { MetadataFreeImageUri } from '../images/redrawnImage';
import type { CaptureOptions, ImageSource } from './types';

/** Pixels per point. Always 3, so that the image is as sharp as on a phone. */
const PIXEL_RATIO = 3;

/**
 * Returns the URL of an image. In browsers, an image from the app's bundle is an object that
 * contains its URL, although its type is `number`.
 */
const toImageUrl = (source: ImageSource | { uri: string }): string =>
  typeof source === 'object' ? source.uri : String(source);

/** Fills an area of the canvas with an image. Crops the sides that are too long for the area. */
function drawCroppedImage(
  context: CanvasRenderingContext2D,
  image: HTMLImageElement,
  target: { left: number; top: number; width: number; height: number },
): void {
  const { naturalWidth, naturalHeight } = image;
  const aspectRatio = target.width / target.height;
  const width = Math.min(naturalWidth, naturalHeight * aspectRatio);
  const height = width / aspectRatio;
  const left = (naturalWidth - width) / 2;
  const top = (naturalHeight - height) / 2;
  context.drawImage(
    image,
    left,
    top,
    width,
    height,
    target.left,
    target.top,
    target.width,
    target.height,
  );
}

/**
 * Creates a JPEG of a square view, and returns the JPEG's URL. Browsers cannot capture a view, so
 * this function draws only the given images on a canvas.
 */
export async function captureView({
  images,
  fallbackImage,
  size,
  quality,
}: CaptureOptions): Promise<MetadataFreeImageUri> {
  const loadedImages = await Promise.all(
    images.map(async ({ source, ...position }) => ({
      position,
      image: await loadImage(toImageUrl(source)).catch(() => loadImage(toImageUrl(fallbackImage))),
    })),
  );
  const edge = size * PIXEL_RATIO;
  return createImageFileWithCanvas({
    size: { width: edge, height: edge },
    fileName: 'view.jpg',
    mimeType: 'image/jpeg',
    quality,
    draw(context) {
      for (const { image, position } of loadedImages) {
        // The positions and sizes are fractions of the view, from 0 to 1.
        drawCroppedImage(context, image, {
          left: position.left * edge,
          top: position.top * edge,
          width: position.width * edge,
          height: position.height * edge,
        });
      }
    },
  });
}

export type * from './types';
