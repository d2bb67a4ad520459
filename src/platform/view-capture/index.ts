import { addFileNameToUrl, drawJpeg, loadImage } from '../images/browserImages';
import type { RedrawnImageUri } from '../images/redrawnImage';
import type { CaptureOptions, ImageSource } from './types';

/** Pixels per point. Always 3, so that the image is as sharp as on a phone. */
const PIXEL_RATIO = 3;

/**
 * Returns the URL of an image. In browsers, the bundler replaces a bundled image's number with an
 * object that contains its URL.
 */
const toImageUrl = (source: ImageSource | { uri: string }): string =>
  typeof source === 'object' ? source.uri : String(source);

/** Returns the largest area in the centre of an image that has the given aspect ratio. */
function getCenteredPart({ naturalWidth, naturalHeight }: HTMLImageElement, aspectRatio: number) {
  const width = Math.min(naturalWidth, naturalHeight * aspectRatio);
  const height = width / aspectRatio;
  const left = (naturalWidth - width) / 2;
  const top = (naturalHeight - height) / 2;
  return { left, top, width, height };
}

/**
 * Captures a square view as a JPEG, and returns its URL. Browsers cannot read the pixels of a page,
 * so this draws the images of the view again.
 */
export async function captureView({
  images: pictures,
  fallbackImage,
  size,
  quality,
}: CaptureOptions): Promise<RedrawnImageUri> {
  const images = await Promise.all(
    pictures.map(({ source }) =>
      loadImage(toImageUrl(source)).catch(() => loadImage(toImageUrl(fallbackImage))),
    ),
  );
  const edge = size * PIXEL_RATIO;
  const jpegUrl = await drawJpeg({ width: edge, height: edge }, quality, (context) =>
    pictures.forEach(({ left, top, width, height }, index) => {
      const image = images[index]!;
      const part = getCenteredPart(image, width / height);
      context.drawImage(
        image,
        part.left,
        part.top,
        part.width,
        part.height,
        left * edge,
        top * edge,
        width * edge,
        height * edge,
      );
    }),
  );
  return addFileNameToUrl(jpegUrl, 'view.jpg');
}

export type * from './types';
