import type { DrawnImage, DrawnPicture } from './drawnPicture';
import type { CropOptions, PixelArea, PixelSize, TargetSize } from './types';

/** Browsers on phones of Apple draw nothing on a canvas of more than some 16 megapixels. */
const MAX_EDGE = 4096;

export async function loadImage(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = uri;
  await image.decode();
  return image;
}

export async function getPixelSize(uri: string): Promise<PixelSize> {
  const image = await loadImage(uri);
  return { width: image.naturalWidth, height: image.naturalHeight };
}

/** The size with its proportions, and with no edge longer than a canvas may have. */
function fitCanvas({ width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, MAX_EDGE / Math.max(width, height));
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

type Draw = (context: CanvasRenderingContext2D) => void;

/** Has a picture drawn into a file of its own and answers that one's address. */
async function drawFile(
  { width, height }: PixelSize,
  draw: Draw,
  mimeType: string,
  quality?: number,
): Promise<string> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw pictures');
  context.imageSmoothingQuality = 'high';
  draw(context);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, mimeType, quality),
  );
  if (!blob) throw new Error('The picture could not be encoded');
  return URL.createObjectURL(blob);
}

/** Has a picture drawn on a white ground into a JPEG of its own and answers that one's address. */
export const drawJpeg = (size: PixelSize, quality: number, draw: Draw): Promise<string> =>
  drawFile(
    size,
    (context) => {
      // JPEG has no transparency; without a ground it would turn black.
      context.fillStyle = 'white';
      context.fillRect(0, 0, size.width, size.height);
      draw(context);
    },
    'image/jpeg',
    quality,
  );

/** Draws a part of a picture, which fills the new one. */
const drawPart = (
  image: HTMLImageElement,
  { originX, originY, width, height }: PixelArea,
  target: PixelSize,
  quality: number,
): Promise<string> =>
  drawJpeg(target, quality, (context) =>
    context.drawImage(image, originX, originY, width, height, 0, 0, target.width, target.height),
  );

const wholeOf = ({ naturalWidth, naturalHeight }: HTMLImageElement): PixelArea => ({
  originX: 0,
  originY: 0,
  width: naturalWidth,
  height: naturalHeight,
});

/** Draws the picture at a new size into a JPEG of its own and answers that one's address. */
export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<DrawnPicture> {
  const image = await loadImage(uri);
  const whole = wholeOf(image);
  const scale = 'width' in size ? size.width / whole.width : size.height / whole.height;
  const target = {
    width: Math.round(whole.width * scale),
    height: Math.round(whole.height * scale),
  };
  return `${await drawPart(image, whole, target, quality)}#resized.jpg` as DrawnPicture;
}

/** Draws a part of the picture into a JPEG of its own. */
export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<DrawnImage> {
  const image = await loadImage(uri);
  const part = area ?? wholeOf(image);
  const target = fitCanvas(size ?? part);
  const file = `${await drawPart(image, part, target, quality)}#cropped.jpg`;
  return { uri: file as DrawnPicture, ...target };
}

/** Draws the whole picture at a new size into a PNG of its own, which stays transparent. */
export async function redrawAsPng(uri: string, size: PixelSize): Promise<DrawnImage> {
  const image = await loadImage(uri);
  const target = fitCanvas(size);
  const draw: Draw = (context) => context.drawImage(image, 0, 0, target.width, target.height);
  return {
    uri: `${await drawFile(target, draw, 'image/png')}#redrawn.png` as DrawnPicture,
    ...target,
  };
}

/** Frees the memory of a picture that was made here and is no longer shown. */
export const releaseImage = (uri: string): void => URL.revokeObjectURL(uri.replace(/#.*$/, ''));
