import type { ElementPose } from './LoopingAnimation';
import {
  getRandomBetween,
  getViewboxScale,
  VIEWBOX_HEIGHT,
  VIEWBOX_WIDTH,
  type EffectSizeOnScreen,
} from './viewbox';

export interface MeteorConfig {
  id: string;
  /**
   * The start position of the meteor's head. All lengths are for a screen of `VIEWBOX_WIDTH` by
   * `VIEWBOX_HEIGHT`, and are scaled to the real screen.
   */
  startX: number;
  startY: number;
  /** The thickness of the tail. */
  size: number;
  length: number;
  /** The duration of one flight, in milliseconds. */
  duration: number;
  /** The opacity in the middle of the flight. */
  opacity: number;
  delay: number;
}

export const generateMeteors = (count: number): MeteorConfig[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `meteor-${index}`,
    startX: getRandomBetween(100, 100 + VIEWBOX_WIDTH),
    startY: getRandomBetween(0, 0.7 * VIEWBOX_HEIGHT),
    size: getRandomBetween(3, 6),
    length: getRandomBetween(60, 150),
    duration: getRandomBetween(1000, 2200),
    opacity: getRandomBetween(0.4, 0.8),
    delay: getRandomBetween(0, 4000),
  }));

/** The direction in which meteors fly: down and to the left. */
const FLIGHT_ANGLE = (135 * Math.PI) / 180;
const FLIGHT_DISTANCE = 1.5 * Math.max(VIEWBOX_WIDTH, VIEWBOX_HEIGHT);

/**
 * Returns the size and the rotation of a meteor. Before the rotation, the head of the meteor is on
 * the right.
 */
export function getMeteorShape({ size, length }: MeteorConfig, layerSize: EffectSizeOnScreen) {
  const ratio = getViewboxScale(layerSize);
  const tail = {
    x: length * Math.cos(FLIGHT_ANGLE) * ratio.x,
    y: length * Math.sin(FLIGHT_ANGLE) * ratio.y,
  };
  return {
    tail,
    length: Math.max(1, Math.hypot(tail.x, tail.y)),
    thickness: Math.max(1, (size * (ratio.x + ratio.y)) / 2),
    degrees: (Math.atan2(tail.y, tail.x) * 180) / Math.PI,
  };
}

export const createMeteorPath = (meteor: MeteorConfig, layerSize: EffectSizeOnScreen) => {
  const ratio = getViewboxScale(layerSize);
  const { tail, degrees } = getMeteorShape(meteor, layerSize);
  return (progress: number): ElementPose => ({
    // `x` and `y` are the centre of the meteor, so subtract half of the tail from the position of
    // the head.
    x: (meteor.startX + FLIGHT_DISTANCE * Math.cos(FLIGHT_ANGLE) * progress) * ratio.x - tail.x / 2,
    y: (meteor.startY + FLIGHT_DISTANCE * Math.sin(FLIGHT_ANGLE) * progress) * ratio.y - tail.y / 2,
    degrees,
    opacity: meteor.opacity * Math.sin(Math.PI * progress),
  });
};
