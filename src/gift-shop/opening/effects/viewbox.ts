/**
 * The size of the area in which random positions and distances are chosen, before they are scaled
 * to the size of the screen.
 */
export const VIEWBOX_WIDTH = 393;
export const VIEWBOX_HEIGHT = 852;

export interface EffectSizeOnScreen {
  width: number;
  height: number;
}

export const getViewboxScale = ({ width, height }: EffectSizeOnScreen) => ({
  x: width / VIEWBOX_WIDTH,
  y: height / VIEWBOX_HEIGHT,
});

export const getRandomBetween = (min: number, max: number): number =>
  min + Math.random() * (max - min);
