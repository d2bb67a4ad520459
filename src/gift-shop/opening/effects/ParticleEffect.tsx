/*
 * Draws white dots that drift away and back in a loop. Random configurations are generated for the
 * whole group, and each dot turns its own into a function from time to pose, which
 * `LoopingAnimation` plays.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { LoopingAnimation } from './LoopingAnimation';
import { createParticlePath, generateParticles, type ParticleConfig } from './particles';
import type { EffectSizeOnScreen } from './viewbox';

function Particle({ config, width, height }: { config: ParticleConfig } & EffectSizeOnScreen) {
  const poseAt = useMemo(
    () => createParticlePath(config, { width, height }),
    [config, width, height],
  );
  const { radius, duration, delay } = config;
  return (
    <LoopingAnimation
      poseAt={poseAt}
      duration={duration}
      delay={delay}
      width={2 * radius}
      height={2 * radius}
    >
      <View className="h-full w-full rounded-full bg-white" />
    </LoopingAnimation>
  );
}

export interface ParticleEffectProps extends EffectSizeOnScreen {
  count: number;
  enabled: boolean;
}

/** Shows drifting points of light. */
export function ParticleEffect({ count, enabled, ...layer }: ParticleEffectProps) {
  // Kept between renders, because new random values would make the dots jump. They also survive
  // while `enabled` is false.
  const particles = useMemo(() => generateParticles(count), [count]);
  return enabled
    ? particles.map((config, index) => <Particle key={index} config={config} {...layer} />)
    : null;
}
