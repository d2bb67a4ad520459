import type { View } from 'react-native';

/** The number of a bundled image, as `require` returns it, or an address. */
export type ImageSource = number | string;

/** An image in a view. Its position and size are fractions of the view's, from 0 to 1. */
export interface ViewImage {
  source: ImageSource;
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface CaptureOptions {
  view: View;
  /** The images in the view, which has a white background. Browsers draw them again. */
  images: readonly ViewImage[];
  /** Replaces an image whose server does not let the browser read its pixels. */
  fallbackImage: ImageSource;
  /** The view's width and height, in points. */
  size: number;
  /** The JPEG quality, from 0 to 1. */
  quality: number;
}
