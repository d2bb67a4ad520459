import { cropToJpeg, getPixelSize, redrawAsPng, type DrawnImage } from '@/platform/images';

/** In pixels: enough for any phone's screen. */
const MAX_EDGE = 2048;

/** What a user reads who has chosen such a file. A key for translation. */
export const NOT_A_PICTURE = '这个文件不是可用的图片，请重新选择';

/** Whether this device can draw a file, which may have the name of a picture and be none. */
export const isPicture = (uri: string): Promise<boolean> =>
  getPixelSize(uri).then(
    ({ width, height }) => width > 0 && height > 0,
    () => false,
  );

/**
 * Draws a picked photo anew, as it has to be before others see it: upright, of bounded size, and
 * without what the camera wrote into the file, such as the place. It stands on white, unless what
 * is transparent has to stay so. Rejects when the file is no picture. Whoever calls it gives the
 * copy back with `releaseImage`.
 */
export async function redrawPhoto(
  uri: string,
  { isTransparent = false } = {},
): Promise<DrawnImage> {
  const { width, height } = await getPixelSize(uri);
  if (!(width > 0 && height > 0)) throw new Error('The picture has no size');
  const scale = Math.min(1, MAX_EDGE / Math.max(width, height));
  const shrink = (edge: number) => Math.max(1, Math.round(edge * scale));
  const size = { width: shrink(width), height: shrink(height) };
  return isTransparent ? redrawAsPng(uri, size) : cropToJpeg(uri, { size, quality: 0.85 });
}
