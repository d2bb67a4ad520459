export interface SizeInPixels {
  width: number;
  height: number;
}

export interface PickedImage extends SizeInPixels {
  uri: string;
  mimeType?: string;
  fileName?: string;
  /** In bytes, if known. */
  fileSize?: number;
}

export interface PickImagesOptions {
  /** The maximum number of images. */
  limit?: number;
  /**
   * Whether to open the system's crop editor for the picked image, if the system has one. Ignored if
   * `limit` is greater than 1.
   */
  crop?: boolean;
  /** The width and height of the crop area as a ratio. iPhones always crop to a square. */
  aspect?: [number, number];
  /** The JPEG quality of the cropped image, from 0 to 1. */
  quality?: number;
}

/** The new width or height. The other side is calculated from the aspect ratio. */
export type TargetSize = { width: number } | { height: number };

/** A part of an image, in whole pixels. */
export interface RectangleInPixels extends SizeInPixels {
  originX: number;
  originY: number;
}

export interface CropOptions {
  /** The part of the image to keep. By default, the whole image. */
  area?: RectangleInPixels;
  /** By default, the size of `area`. */
  size?: SizeInPixels;
  /** The JPEG quality, from 0 to 1. */
  quality: number;
}

export interface CroppedImage extends SizeInPixels {
  uri: string;
}
