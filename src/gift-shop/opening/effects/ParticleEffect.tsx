import { useMemo } from 'react';
import { View } from 'react-native';
import { Looping } from './Looping';
import { generateParticles, poseParticle, type ParticleConfig } from './particles';
import type { LayerSize } from './viewbox';

function Particle({ config, width, height }: { config: ParticleConfig } & LayerSize) {
  const poseAt = useMemo(() => poseParticle(config, { width, height }), [config, width, height]);
  const { r, duration, delay } = config;
  return (
    <Looping poseAt={poseAt} duration={duration} delay={delay} width={2 * r} height={2 * r}>
      <View className="h-full w-full rounded-full bg-white" />
    </Looping>
  );
}

export interface EffectProps extends LayerSize {
  count: number;
  enabled: boolean;
}

/** Shows drifting points of light. */
export function ParticleEffect({ count, enabled, ...layer }: EffectProps) {
  const particles = useMemo(() => generateParticles(count), [count]);
  return enabled
    ? particles.map((config, index) => <Particle key={index} config={config} {...layer} />)
    : null;
}
