/** Places and distances are drawn by lot in a frame of this size, and scaled to the layer. */
export const VIEWBOX_WIDTH = 393;
export const VIEWBOX_HEIGHT = 852;

export interface LayerSize {
  width: number;
  height: number;
}

export const getRatios = ({ width, height }: LayerSize) => ({
  x: width / VIEWBOX_WIDTH,
  y: height / VIEWBOX_HEIGHT,
});

/** Any number from the least up to the most, which itself never comes. */
export const between = (least: number, most: number): number =>
  least + Math.random() * (most - least);
