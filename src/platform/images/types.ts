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
  /** JPEG quality, 0 to 1. */
  quality?: number;
}

/** A new size; the side that is not given follows the picture's proportions. */
export type TargetSize = { width: number } | { height: number };
