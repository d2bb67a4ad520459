import type { ElementPose } from './LoopingAnimation';
import {
  getRandomBetween,
  getViewboxScale,
  VIEWBOX_HEIGHT,
  VIEWBOX_WIDTH,
  type EffectSizeOnScreen,
} from './viewbox';

export interface ParticleConfig {
  /**
   * The horizontal start position of the particle's centre. All positions and distances of this
   * effect refer to an area of `VIEWBOX_WIDTH` by `VIEWBOX_HEIGHT`, which is scaled to the screen.
   */
  cx: number;
  cy: number;
  /** The radius in points. Unlike the positions, the radius does not depend on the screen size. */
  radius: number;
  /** The time in which the particle moves away and back once, in milliseconds. */
  duration: number;
  delay: number;
  /** How far the particle moves to the right, or to the left if negative. */
  moveX: number;
  moveY: number;
  startOpacity: number;
  endOpacity: number;
}

export const generateParticles = (count: number): ParticleConfig[] =>
  Array.from({ length: count }, () => ({
    cx: getRandomBetween(0, VIEWBOX_WIDTH),
    cy: getRandomBetween(0, VIEWBOX_HEIGHT),
    radius: getRandomBetween(2.5, 5.5),
    duration: getRandomBetween(4000, 10_000),
    delay: getRandomBetween(0, 5000),
    moveX: getRandomBetween(-30, 30),
    moveY: getRandomBetween(-30, 30),
    startOpacity: getRandomBetween(0.1, 0.4),
    endOpacity: getRandomBetween(0.5, 0.9),
  }));

const easeInOut = (time: number): number =>
  time < 0.5 ? 2 * time * time : 1 - 2 * (1 - time) * (1 - time);

/**
 * Returns a function that computes the pose of a particle. During one loop, the particle moves away
 * from its position and back.
 */
export const createParticlePath = (particle: ParticleConfig, layerSize: EffectSizeOnScreen) => {
  const { cx, cy, moveX, moveY, startOpacity, endOpacity } = particle;
  const ratio = getViewboxScale(layerSize);
  return (time: number): ElementPose => {
    const progress = easeInOut(time);
    const forward = progress <= 0.5 ? 2 * progress : 2 - 2 * progress;
    return {
      x: (cx + moveX * forward) * ratio.x,
      y: (cy + moveY * forward) * ratio.y,
      opacity: startOpacity + (endOpacity - startOpacity) * Math.sin(Math.PI * progress),
    };
  };
};
