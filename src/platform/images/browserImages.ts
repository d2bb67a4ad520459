import type { RedrawnImage, RedrawnImageUri } from './redrawnImage';
import type { AreaInPixels, CropOptions, SizeInPixels, TargetSize } from './types';

/** The maximum width and height of a canvas in Safari on iPhones. */
const MAX_CANVAS_SIDE = 4096;

/**
 * Loads an image whose pixels a canvas can read. Rejects if the image's server does not allow that.
 */
export async function loadImage(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = uri;
  await image.decode();
  return image;
}

export async function getSizeInPixels(uri: string): Promise<SizeInPixels> {
  const image = await loadImage(uri);
  return { width: image.naturalWidth, height: image.naturalHeight };
}

/** Reduces a size to what a canvas supports, and keeps its aspect ratio. */
function limitToCanvas({ width, height }: SizeInPixels): SizeInPixels {
  const scale = Math.min(1, MAX_CANVAS_SIDE / Math.max(width, height));
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

type DrawOnCanvas = (context: CanvasRenderingContext2D) => void;

/** Draws on a new canvas, and returns the URL of the encoded image. */
async function drawImageFile(
  { width, height }: SizeInPixels,
  draw: DrawOnCanvas,
  mimeType: string,
  quality?: number,
): Promise<string> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw images');
  context.imageSmoothingQuality = 'high';
  draw(context);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, mimeType, quality),
  );
  if (!blob) throw new Error('The image could not be encoded');
  return URL.createObjectURL(blob);
}

/** Draws a JPEG with a white background, and returns its URL. */
export const drawJpeg = (
  size: SizeInPixels,
  quality: number,
  draw: DrawOnCanvas,
): Promise<string> =>
  drawImageFile(
    size,
    (context) => {
      // Fill the background first, because JPEG would show transparent areas in black.
      context.fillStyle = 'white';
      context.fillRect(0, 0, size.width, size.height);
      draw(context);
    },
    'image/jpeg',
    quality,
  );

/** Crops and resizes an image. Returns the URL of the new JPEG. */
const drawImageArea = (
  image: HTMLImageElement,
  { originX, originY, width, height }: AreaInPixels,
  target: SizeInPixels,
  quality: number,
): Promise<string> =>
  drawJpeg(target, quality, (context) =>
    context.drawImage(image, originX, originY, width, height, 0, 0, target.width, target.height),
  );

const getFullArea = ({ naturalWidth, naturalHeight }: HTMLImageElement): AreaInPixels => ({
  originX: 0,
  originY: 0,
  width: naturalWidth,
  height: naturalHeight,
});

/**
 * Adds a file name to the URL of an image from a canvas, because other code reads the extension.
 * The cast is safe, because a canvas writes no camera metadata.
 */
export const addFileNameToUrl = (url: string, name: string): RedrawnImageUri =>
  `${url}#${name}` as RedrawnImageUri;

/**
 * Resizes an image, and resolves to the URL of the new JPEG. Rejects if the new image is too large
 * for a canvas. The caller then uses the original file. Do not use `limitToCanvas` here: it would
 * make the text in long screenshots unreadable.
 */
export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<RedrawnImageUri> {
  const image = await loadImage(uri);
  const area = getFullArea(image);
  const scale = 'width' in size ? size.width / area.width : size.height / area.height;
  const target = {
    width: Math.round(area.width * scale),
    height: Math.round(area.height * scale),
  };
  const url = await drawImageArea(image, area, target, quality);
  return addFileNameToUrl(url, 'resized.jpg');
}

export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<RedrawnImage> {
  const image = await loadImage(uri);
  const croppedArea = area ?? getFullArea(image);
  const target = limitToCanvas(size ?? croppedArea);
  const url = await drawImageArea(image, croppedArea, target, quality);
  return { uri: addFileNameToUrl(url, 'cropped.jpg'), ...target };
}

/** Resizes an image into a new PNG, which keeps its transparency. */
export async function redrawAsPng(uri: string, size: SizeInPixels): Promise<RedrawnImage> {
  const image = await loadImage(uri);
  const target = limitToCanvas(size);
  const draw: DrawOnCanvas = (context) =>
    context.drawImage(image, 0, 0, target.width, target.height);
  const url = await drawImageFile(target, draw, 'image/png');
  return { uri: addFileNameToUrl(url, 'redrawn.png'), ...target };
}

/** Frees the memory of an image that one of the functions above has created. */
export const releaseImage = (uri: string): void => URL.revokeObjectURL(uri.replace(/#.*$/, ''));
