/** Zooms the picture by a factor and moves it by points. */
export type Nudge = (zoom: number, x: number, y: number) => void;
