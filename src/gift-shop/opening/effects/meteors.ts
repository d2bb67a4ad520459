import type { Pose } from './Looping';
import { between, getRatios, VIEWBOX_HEIGHT, VIEWBOX_WIDTH, type LayerSize } from './viewbox';

export interface MeteorConfig {
  id: string;
  /** Where its head starts, which may be right of the screen. */
  startX: number;
  startY: number;
  /** How thick its tail is. */
  size: number;
  length: number;
  /** Of one flight, in milliseconds. */
  duration: number;
  /** In the middle of its flight. */
  opacity: number;
  delay: number;
}

export const generateMeteors = (count: number): MeteorConfig[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `meteor-${at}`,
    startX: between(100, 100 + VIEWBOX_WIDTH),
    startY: between(0, 0.7 * VIEWBOX_HEIGHT),
    size: between(3, 6),
    length: between(60, 150),
    duration: between(1000, 2200),
    opacity: between(0.4, 0.8),
    delay: between(0, 4000),
  }));

/** Down and to the left. */
const ANGLE = (135 * Math.PI) / 180;
const TRAVEL = 1.5 * Math.max(VIEWBOX_WIDTH, VIEWBOX_HEIGHT);

/** How a meteor is drawn on a layer, lying with its head at the right, and how it is turned. */
export function shapeMeteor({ size, length }: MeteorConfig, layer: LayerSize) {
  const ratio = getRatios(layer);
  const tail = {
    x: length * Math.cos(ANGLE) * ratio.x,
    y: length * Math.sin(ANGLE) * ratio.y,
  };
  return {
    tail,
    length: Math.max(1, Math.hypot(tail.x, tail.y)),
    thickness: Math.max(1, (size * (ratio.x + ratio.y)) / 2),
    degrees: (Math.atan2(tail.y, tail.x) * 180) / Math.PI,
  };
}

export const poseMeteor = (meteor: MeteorConfig, layer: LayerSize) => {
  const ratio = getRatios(layer);
  const { tail, degrees } = shapeMeteor(meteor, layer);
  return (progress: number): Pose => ({
    // The middle of the streak follows its head.
    x: (meteor.startX + TRAVEL * Math.cos(ANGLE) * progress) * ratio.x - tail.x / 2,
    y: (meteor.startY + TRAVEL * Math.sin(ANGLE) * progress) * ratio.y - tail.y / 2,
    degrees,
    opacity: meteor.opacity * Math.sin(Math.PI * progress),
  });
};
