import type { CroppedImage, CropOptions, PixelArea, PixelSize, TargetSize } from './types';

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

/** Has a picture drawn on a white ground into a JPEG of its own and answers that one's address. */
export async function drawJpeg(
  { width, height }: PixelSize,
  quality: number,
  draw: (context: CanvasRenderingContext2D) => void,
): Promise<string> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw pictures');
  // JPEG has no transparency; without a ground it would turn black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  draw(context);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality),
  );
  if (!blob) throw new Error('The picture could not be encoded');
  return URL.createObjectURL(blob);
}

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
): Promise<string> {
  const image = await loadImage(uri);
  const whole = wholeOf(image);
  const scale = 'width' in size ? size.width / whole.width : size.height / whole.height;
  const target = {
    width: Math.round(whole.width * scale),
    height: Math.round(whole.height * scale),
  };
  return `${await drawPart(image, whole, target, quality)}#resized.jpg`;
}

/** Draws a part of the picture into a JPEG of its own. */
export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<CroppedImage> {
  const image = await loadImage(uri);
  const part = area ?? wholeOf(image);
  const target = fitCanvas(size ?? part);
  return { uri: `${await drawPart(image, part, target, quality)}#cropped.jpg`, ...target };
}

/** Frees the memory of a picture that was made here and is no longer shown. */
export const releaseImage = (uri: string): void => URL.revokeObjectURL(uri.replace(/#.*$/, ''));
