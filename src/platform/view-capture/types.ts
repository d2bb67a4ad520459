import type { View } from 'react-native';

/** A number that `require` returns for a bundled image, or a URL. */
export type ImageSource = number | string;

/** An image in a view. Its position and size are fractions of the view's size, from 0 to 1. */
export interface PositionedImage {
  source: ImageSource;
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface CaptureOptions {
  /** A view that contains nothing but `images`. Anything else would be missing in browsers. */
  view: View;
  /**
   * The images in the view. Browsers cannot capture a view, so they draw these images again on a
   * white background.
   */
  images: readonly PositionedImage[];
  /** The image that replaces any image whose pixels the browser is not allowed to read. */
  fallbackImage: ImageSource;
  /** The side length of the square view, in points. */
  size: number;
  /** The JPEG quality, from 0 to 1. */
  quality: number;
}
