import { createImageFileWithCanvas, loadImage } from '../images/browserImages';
import type { MetadataFreeImageUri } from '../images/redrawnImage';
import type { CaptureOptions, ImageSource } from './types';

/** Pixels per point. Always 3, so that the image is as sharp as on a phone. */
const PIXEL_RATIO = 3;

function toImageUrl(source: ImageSource): string {
  if (typeof source === 'string') return source;
  // Only on phones, `require` returns a number for a bundled image. In browsers, it returns an
  // object that contains the URL.
  return (source as unknown as { uri: string }).uri;
}

/** Scales the image to fill the target area, and crops the parts that do not fit. */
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
 * Creates a JPEG of the images in a square view, and returns the JPEG's URL. Browsers cannot capture
 * a view, so this function draws the images on a white canvas.
 */
export async function captureViewAsJpeg({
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
