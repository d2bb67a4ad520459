import { useMemo } from 'react';
import { Line, LinearGradient, Stop } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { LoopingAnimation } from './LoopingAnimation';
import { createMeteorPath, generateMeteors, getMeteorShape, type MeteorConfig } from './meteors';
import type { EffectSizeOnScreen } from './viewbox';

function Meteor({ config, width, height }: { config: MeteorConfig } & EffectSizeOnScreen) {
  const { poseAt, shape } = useMemo(() => {
    const layer = { width, height };
    return { poseAt: createMeteorPath(config, layer), shape: getMeteorShape(config, layer) };
  }, [config, width, height]);
  const { length, thickness } = shape;
  const box = { width: length + thickness, height: thickness };
  const tail = thickness / 2;
  const head = tail + length;
  const gradient = `meteor-gradient-${config.id}`;
  return (
    <LoopingAnimation poseAt={poseAt} duration={config.duration} delay={config.delay} {...box}>
      <Icon {...box} view={[box.width, box.height]}>
        <LinearGradient id={gradient} gradientUnits="userSpaceOnUse" x1={tail} x2={head}>
          <Stop offset={0} stopColor="#FFFFFF" stopOpacity={0} />
          <Stop offset={1} stopColor="#FFFFFF" stopOpacity={1} />
        </LinearGradient>
        <Line
          x1={tail}
          y1={tail}
          x2={head}
          y2={tail}
          stroke={`url(#${gradient})`}
          strokeWidth={thickness}
          strokeLinecap="round"
        />
      </Icon>
    </LoopingAnimation>
  );
}

interface MeteorShowerEffectProps extends EffectSizeOnScreen {
  expectedCount: number;
  enabled: boolean;
}

/** Shows meteors that fall from right to left. */
export function MeteorShowerEffect({ expectedCount, enabled, ...layer }: MeteorShowerEffectProps) {
  const meteors = useMemo(() => generateMeteors(expectedCount), [expectedCount]);
  return enabled
    ? meteors.map((config) => <Meteor key={config.id} config={config} {...layer} />)
    : null;
}
