export interface PixelSize {
  width: number;
  height: number;
}

export interface PickedImage extends PixelSize {
  uri: string;
  mimeType?: string;
  fileName?: string;
  /** In bytes, when the library tells it. */
  fileSize?: number;
}

export interface PickOptions {
  /** How many pictures may be chosen. */
  limit?: number;
  /** Opens the system's crop editor after the choice, where there is one. */
  crop?: boolean;
  /** The crop's width to height; phones of Apple always crop to a square. */
  aspect?: [number, number];
  /** Of the cropped picture: JPEG quality, 0 to 1. */
  quality?: number;
}

/** A new size; the side that is not given follows the picture's proportions. */
export type TargetSize = { width: number } | { height: number };

/** A part of a picture, in whole pixels. */
export interface PixelArea extends PixelSize {
  originX: number;
  originY: number;
}

export interface CropOptions {
  /** What to keep; everything when it is not given. */
  area?: PixelArea;
  /** The size of the result; without it the pixels stay as they are. */
  size?: PixelSize;
  /** JPEG quality, 0 to 1. */
  quality: number;
}

export interface CroppedImage extends PixelSize {
  uri: string;
}
