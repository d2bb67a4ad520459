import type { ElementPose } from './LoopingElement';
import {
  getRandomBetween,
  getScreenRatios,
  VIEWBOX_HEIGHT,
  VIEWBOX_WIDTH,
  type LayerSize,
} from './viewbox';

export interface HeartBubbleConfig {
  id: string;
  /** The start position of the heart's center. */
  x: number;
  startY: number;
  /** The scale halfway up. */
  scale: number;
  /** The duration of one rise, in milliseconds. */
  duration: number;
  delay: number;
  /** How far the heart rises. */
  floatY: number;
  /** How far the heart moves to the side. The movement grows during the rise. */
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

export const createHeartBubblePath = (heart: HeartBubbleConfig, layer: LayerSize) => {
  const ratio = getScreenRatios(layer);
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
