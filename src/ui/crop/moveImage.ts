/** Multiplies the zoom of the image by `zoom`, and moves the image by `x` and `y` points. */
export type ImageMover = (zoom: number, x: number, y: number) => void;
