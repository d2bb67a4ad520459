import type { PixelSize, TargetSize } from './types';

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

/** Draws the picture at a new size into a JPEG of its own and answers that one's address. */
export async function resizeToJpeg(
  uri: string,
  size: TargetSize,
  quality: number,
): Promise<string> {
  const image = await load(uri);
  const scale =
    'width' in size ? size.width / image.naturalWidth : size.height / image.naturalHeight;
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(image.naturalWidth * scale);
  canvas.height = Math.round(image.naturalHeight * scale);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot draw pictures');
  // JPEG has no transparency; without a ground it would turn black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality),
  );
  if (!blob) throw new Error('The picture could not be encoded');
  return `${URL.createObjectURL(blob)}#resized.jpg`;
}
