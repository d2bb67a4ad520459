import { createNamedBlobUrl, revokeNamedBlobUrl } from '../files/namedBlobUrls';
import type { MetadataFreeImage, MetadataFreeImageUri } from './redrawnImage';
import type { CropOptions, RectangleInPixels, SizeInPixels, TargetSize } from './types';

/**
 * The maximum width and height of a canvas, in pixels. Safari on iPhones limits only the area, to
 * 4096 × 4096 pixels, so this limit makes very long images smaller than necessary.
 */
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
function limitToCanvasSize({ width, height }: SizeInPixels): SizeInPixels {
  const scale = Math.min(1, MAX_CANVAS_SIDE / Math.max(width, height));
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

interface CanvasImageFileOptions {
  size: SizeInPixels;
  /** The name at the end of the new image's URL, with the extension for `mimeType`. */
  fileName: string;
  mimeType: 'image/jpeg' | 'image/png';
  /** The JPEG quality, from 0 to 1. */
  quality?: number;
  draw: (context: CanvasRenderingContext2D) => void;
}

/**
 * Draws on a new canvas, and returns the URL of the encoded image. Rejects if the browser does not
 * support a canvas of this size.
 */
export async function createImageFileWithCanvas({
  size,
  fileName,
  mimeType,
  quality,
  draw,
}: CanvasImageFileOptions): Promise<MetadataFreeImageUri> {
  const canvas = document.createElement('canvas');
  canvas.width = size.width;
  canvas.height = size.height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw images');
  context.imageSmoothingQuality = 'high';
  if (mimeType === 'image/jpeg') {
    // JPEG would show transparent areas in black, so fill the background.
    context.fillStyle = 'white';
    context.fillRect(0, 0, size.width, size.height);
  }
  draw(context);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, mimeType, quality),
  );
  // Free the pixels now. Safari limits the memory of all canvases together, and would otherwise
  // count this canvas until the next garbage collection.
  canvas.width = 0;
  canvas.height = 0;
  if (!blob) throw new Error('The image is too large for the canvas of this browser');
  // The cast is safe: `MetadataFreeImageUri` stands for images without camera metadata, and a
  // canvas writes no metadata.
  return createNamedBlobUrl(blob, fileName) as MetadataFreeImageUri;
}

async function cropAndResizeLoadedImage(
  image: HTMLImageElement,
  { area, ...file }: Omit<CanvasImageFileOptions, 'draw'> & { area?: RectangleInPixels },
): Promise<MetadataFreeImage> {
  const { originX, originY, width, height } = area ?? {
    originX: 0,
    originY: 0,
    width: image.naturalWidth,
    height: image.naturalHeight,
  };
  const { size } = file;
  const uri = await createImageFileWithCanvas({
    ...file,
    draw: (context) =>
      context.drawImage(image, originX, originY, width, height, 0, 0, size.width, size.height),
  });
  return { uri, ...size };
}

/**
 * Rejects if the browser does not support a canvas of this size. Do not reduce the size instead,
 * because the text in long screenshots would become unreadable.
 */
export async function resizeToJpeg(
  uri: string,
  targetSize: TargetSize,
  quality: number,
): Promise<MetadataFreeImage> {
  const image = await loadImage(uri);
  const { naturalWidth, naturalHeight } = image;
  const scale =
    'width' in targetSize ? targetSize.width / naturalWidth : targetSize.height / naturalHeight;
  const size = {
    width: Math.round(naturalWidth * scale),
    height: Math.round(naturalHeight * scale),
  };
  return cropAndResizeLoadedImage(image, {
    size,
    fileName: 'resized.jpg',
    mimeType: 'image/jpeg',
    quality,
  });
}

export async function cropToJpeg(
  uri: string,
  { area, size, quality }: CropOptions,
): Promise<MetadataFreeImage> {
  const image = await loadImage(uri);
  const croppedSize = area ?? { width: image.naturalWidth, height: image.naturalHeight };
  return cropAndResizeLoadedImage(image, {
    area,
    size: limitToCanvasSize(size ?? croppedSize),
    fileName: 'cropped.jpg',
    mimeType: 'image/jpeg',
    quality,
  });
}

export async function convertToMetadataFreePng(
  uri: string,
  size: SizeInPixels,
): Promise<MetadataFreeImage> {
  const image = await loadImage(uri);
  return cropAndResizeLoadedImage(image, {
    size: limitToCanvasSize(size),
    fileName: 'redrawn.png',
    mimeType: 'image/png',
  });
}

/** Frees the memory of an image that this module has created. */
export const revokeBrowserImageUrl = (uri: string): void => revokeNamedBlobUrl(uri);
