/*
 * Shows a spinner whose tail fades out. The ring is a stack of circles that each draw one short
 * arc, shifted a step further and fainter than the one before, and the whole icon rotates
 * endlessly.
 */
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Circle } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { FIGMA_COLOR_TOKENS } from '@/ui/theme';

/**
 * Just fits the ring: the radius of 16 plus half the stroke width of 5 is 18.5, half of 37.
 */
const INDICATOR_SIZE = 37;
const RING_RADIUS = 16;
const ARC_COUNT = 32;
/**
 * The length of one arc. The ring consists of 36 arcs, of which the last four are not drawn, to
 * leave a gap.
 */
const ARC_LENGTH = (2 * Math.PI * RING_RADIUS) / 36;

const ROTATION_STYLE = {
  animationName: {
    from: { transform: [{ rotate: '0deg' }] },
    to: { transform: [{ rotate: '360deg' }] },
  },
  animationDuration: 800,
  animationTimingFunction: 'linear',
  animationIterationCount: 'infinite',
} as const;

/**
 * One dash and its gap add up to 36 arcs, the full circumference, so each circle shows a single
 * arc. The negative offset moves it forward: index 9 starts a quarter turn on, with opacity 1 -
 * 9/32, about 0.72.
 */
export const CommunityLoadingIndicator = () => (
  <View accessible role="progressbar" className="h-[42px] w-[42px] items-center justify-center">
    <Animated.View style={ROTATION_STYLE}>
      <Icon width={INDICATOR_SIZE} view={[INDICATOR_SIZE, INDICATOR_SIZE]}>
        {Array.from({ length: ARC_COUNT }, (_, index) => (
          <Circle
            key={index}
            cx={INDICATOR_SIZE / 2}
            cy={INDICATOR_SIZE / 2}
            r={RING_RADIUS}
            stroke={FIGMA_COLOR_TOKENS.brand.primary}
            strokeWidth={5}
            strokeDasharray={[ARC_LENGTH, 35 * ARC_LENGTH]}
            strokeDashoffset={-index * ARC_LENGTH}
            opacity={1 - index / ARC_COUNT}
          />
        ))}
      </Icon>
    </Animated.View>
  </View>
);
