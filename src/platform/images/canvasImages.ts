import type { CroppedImage, CropOptions, PixelArea, PixelSize, TargetSize } from './types';

/** Browsers on phones of Apple draw nothing on a canvas of more than some 16 megapixels. */
const MAX_EDGE = 4096;

async function load(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = uri;
  await image.decode();
  return image;
}

export async function getPixelSize(uri: string): Promise<PixelSize> {
  const image = await load(uri);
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

async function drawJpeg(
  image: HTMLImageElement,
  area: PixelArea,
  { width, height }: PixelSize,
  quality: number,
): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw pictures');
  // JPEG has no transparency; without a ground it would turn black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  const { originX, originY } = area;
  context.drawImage(image, originX, originY, area.width, area.height, 0, 0, width, height);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality),
  );
  if (!blob) throw new Error('The picture could not be encoded');
  return blob;
}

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
  const image = await load(uri);
  const whole = wholeOf(image);
  const scale = 'width' in size ? size.width / whole.width : size.height / whole.height;
  const target = {
    width: Math.round(whole.width * scale),
    height: Math.round(whole.height * scale),
  };
  const blob = await drawJpeg(image, whole, target, quality);
  return `${URL.createObjectURL(blob)}#resized.jpg`;
}

/** Draws a part of the picture into a JPEG of its own. */
export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<CroppedImage> {
  const image = await load(uri);
  const part = area ?? wholeOf(image);
  const target = fitCanvas(size ?? part);
  const blob = await drawJpeg(image, part, target, quality);
  return { uri: `${URL.createObjectURL(blob)}#cropped.jpg`, ...target };
}

/** Frees the memory of a picture that was made here and is no longer shown. */
export const releaseImage = (uri: string): void => URL.revokeObjectURL(uri.replace(/#.*$/, ''));
