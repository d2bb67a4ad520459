import type { ElementPose } from './LoopingAnimation';
import {
  getRandomBetween,
  getViewboxScale,
  VIEWBOX_HEIGHT,
  VIEWBOX_WIDTH,
  type EffectSizeOnScreen,
} from './viewbox';

export interface HeartBubbleConfig {
  id: string;
  /**
   * The horizontal start position of the heart's centre. All positions and distances of this effect
   * refer to an area of `VIEWBOX_WIDTH` by `VIEWBOX_HEIGHT`, which is scaled to the screen.
   */
  x: number;
  startY: number;
  /** The scale of the heart when it is halfway up. */
  scale: number;
  /** How long the heart takes to rise, in milliseconds. */
  duration: number;
  delay: number;
  /** The distance that the heart rises. */
  floatY: number;
  /**
   * The max distance that the heart moves to the side. The movement becomes wider as the heart
   * rises.
   */
  swayX: number;
}

export const generateHeartBubbles = (count: number): HeartBubbleConfig[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `heart-bubble-${index}`,
    x: getRandomBetween(0, VIEWBOX_WIDTH),
    startY: 0.75 * VIEWBOX_HEIGHT,
    scale: getRandomBetween(0.8, 1.6),
    duration: getRandomBetween(3500, 5000),
    delay: getRandomBetween(0, 4000),
    floatY: 0.55 * VIEWBOX_HEIGHT,
    swayX: getRandomBetween(-30, 30),
  }));

export const createHeartBubblePath = (heart: HeartBubbleConfig, layerSize: EffectSizeOnScreen) => {
  const ratio = getViewboxScale(layerSize);
  return (progress: number): ElementPose => {
    const envelope = Math.sin(Math.PI * progress);
    const sway = Math.sin(2 * Math.PI * progress) * heart.swayX * progress;
    return {
      x: (heart.x + sway) * ratio.x,
      y: (heart.startY - heart.floatY * progress) * ratio.y,
      scale: heart.scale * (0.3 + 0.7 * envelope),
      opacity: 0.2 + 0.8 * envelope,
    };
  };
};
