import { cropToJpeg, getPixelSize, type CroppedImage } from '@/platform/images';

/** In pixels: enough for any phone's screen. */
const MAX_EDGE = 2048;

/**
 * Draws a picked photo anew, as it has to be before others see it: upright, on white, of bounded
 * size, and without what the camera wrote into the file, such as the place. Rejects when the file
 * is no picture. Whoever calls it gives the copy back with `releaseImage`.
 */
export async function redrawPhoto(uri: string): Promise<CroppedImage> {
  const { width, height } = await getPixelSize(uri);
  if (!(width > 0 && height > 0)) throw new Error('The picture has no size');
  const scale = Math.min(1, MAX_EDGE / Math.max(width, height));
  const shrink = (edge: number) => Math.max(1, Math.round(edge * scale));
  return cropToJpeg(uri, {
    size: { width: shrink(width), height: shrink(height) },
    quality: 0.85,
  });
}
