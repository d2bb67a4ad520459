import { useMemo } from 'react';
import { LinearGradient, Path, Stop } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import {
  createHeartBubblePath,
  generateHeartBubbles,
  type HeartBubbleConfig,
} from './heartBubbles';
import { LoopingAnimation } from './LoopingAnimation';
import type { ParticleEffectProps } from './ParticleEffect';
import type { EffectSizeOnScreen } from './viewbox';

const HEART_BUBBLE_WRAPPER_WIDTH = 60;
const HEART_BUBBLE_WRAPPER_HEIGHT = 56;

const GRADIENT_TOP = 3.75;
const GRADIENT_BOTTOM = 24.1777;
const HEART_PATH =
  'M14.8346 8.2C13.3 5.3 10.9 3.75 8.3 3.75C4.6 3.75 1.9 6.6 1.9 10.3C1.9 16.2 8.6 20.4 13.4 23.7' +
  'Q14.8346 24.6554 16.2692 23.7C21.0692 20.4 27.7692 16.2 27.7692 10.3' +
  'C27.7692 6.6 25.0692 3.75 21.3692 3.75C18.7692 3.75 16.3692 5.3 14.8346 8.2Z';

function HeartBubble({
  config,
  width,
  height,
}: { config: HeartBubbleConfig } & EffectSizeOnScreen) {
  const poseAt = useMemo(
    () => createHeartBubblePath(config, { width, height }),
    [config, width, height],
  );
  const gradient = `heart-bubble-gradient-${config.id}`;
  return (
    <LoopingAnimation
      poseAt={poseAt}
      duration={config.duration}
      delay={config.delay}
      width={HEART_BUBBLE_WRAPPER_WIDTH}
      height={HEART_BUBBLE_WRAPPER_HEIGHT}
    >
      <Icon width={30} height={28} view={[29.6692, 28.4277]}>
        <LinearGradient
          id={gradient}
          gradientUnits="userSpaceOnUse"
          x1={0}
          x2={0}
          y1={GRADIENT_TOP}
          y2={GRADIENT_BOTTOM}
        >
          <Stop offset={0} stopColor="#FFDDE8" stopOpacity={1} />
          <Stop offset={1} stopColor="#FFDDE8" stopOpacity={0} />
        </LinearGradient>
        <Path
          d={HEART_PATH}
          stroke={`url(#${gradient})`}
          strokeWidth={1.5}
          strokeLinejoin="round"
        />
      </Icon>
    </LoopingAnimation>
  );
}

export function HeartBubbleEffect({ count, enabled, ...layer }: ParticleEffectProps) {
  const hearts = useMemo(() => generateHeartBubbles(count), [count]);
  return enabled
    ? hearts.map((config) => <HeartBubble key={config.id} config={config} {...layer} />)
    : null;
}
