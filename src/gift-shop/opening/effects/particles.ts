import type { Pose } from './Looping';
import { between, getRatios, VIEWBOX_HEIGHT, VIEWBOX_WIDTH, type LayerSize } from './viewbox';

export interface ParticleConfig {
  /** Where its centre rests. */
  cx: number;
  cy: number;
  /** In points: it stays the same on any screen. */
  r: number;
  /** Of one sweep, in milliseconds. */
  duration: number;
  delay: number;
  /** How far it drifts. */
  moveX: number;
  moveY: number;
  startOpacity: number;
  endOpacity: number;
}

export const generateParticles = (count: number): ParticleConfig[] =>
  Array.from({ length: count }, () => ({
    cx: between(0, VIEWBOX_WIDTH),
    cy: between(0, VIEWBOX_HEIGHT),
    r: between(2.5, 5.5),
    duration: between(4000, 10_000),
    delay: between(0, 5000),
    moveX: between(-30, 30),
    moveY: between(-30, 30),
    startOpacity: between(0.1, 0.4),
    endOpacity: between(0.5, 0.9),
  }));

const easeInOut = (time: number): number =>
  time < 0.5 ? 2 * time * time : 1 - 2 * (1 - time) * (1 - time);

/** It drifts out and back in one sweep, so that a sweep backwards looks the same as the next one. */
export const poseParticle = (particle: ParticleConfig, layer: LayerSize) => {
  const { cx, cy, moveX, moveY, startOpacity, endOpacity } = particle;
  const ratio = getRatios(layer);
  return (time: number): Pose => {
    const progress = easeInOut(time);
    const forward = progress <= 0.5 ? 2 * progress : 2 - 2 * progress;
    return {
      x: (cx + moveX * forward) * ratio.x,
      y: (cy + moveY * forward) * ratio.y,
      opacity: startOpacity + (endOpacity - startOpacity) * Math.sin(Math.PI * progress),
    };
  };
};
