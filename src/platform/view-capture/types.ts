import type { View } from 'react-native';

/** A picture of the bundle, or an address. */
export type PictureSource = number | string;

/** One of the pictures in a view. Its place is given in parts of the view's width and height. */
export interface ViewPicture {
  source: PictureSource;
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface CaptureOptions {
  view: View;
  /** The pictures that fill the view, with white between them. Browsers draw them once more. */
  pictures: readonly ViewPicture[];
  /** In the place of one that a browser may show, but not read. */
  standIn: PictureSource;
  /** The view's width and height, in points. */
  size: number;
  /** JPEG quality, 0 to 1. */
  quality: number;
}
