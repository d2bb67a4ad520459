import { cropToJpeg, type CroppedImage } from '@/platform/images';

/**
 * A copy with its pixels upright. In the picked file they may lie turned, and a rectangle would hit
 * another part of the picture than the user sees.
 */
export const bakeCropImage = (uri: string): Promise<CroppedImage> =>
  cropToJpeg(uri, { quality: 1 });
