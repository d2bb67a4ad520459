/** Multiplies the zoom by a factor, and moves the image by points. */
export type MoveImage = (zoom: number, x: number, y: number) => void;
