import { Image } from 'expo-image';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { getGiftImageAsset, getGiftType } from '@/ui/gifts';
import { getGiftHaloSource } from './giftThemes';
import { createGrowAnimation, PopInView, PulsingView } from './PopInView';

const GROW_ANIMATION = createGrowAnimation(1500);

const ROTATE_ANIMATION = {
  animationName: {
    from: { transform: [{ rotate: '0deg' }] },
    to: { transform: [{ rotate: '360deg' }] },
  },
  animationDuration: 8000,
  animationDelay: 1500,
  animationTimingFunction: 'linear' as const,
  animationIterationCount: 50,
};

/** Shows a square image of rays, which first grows and then rotates. */
function HaloImage({ width, source }: { width: number; source: number }) {
  const isMotionReduced = useReducedMotion();
  return (
    <Animated.View className="absolute" style={isMotionReduced ? undefined : GROW_ANIMATION}>
      <Animated.View style={isMotionReduced ? undefined : ROTATE_ANIMATION}>
        <Image source={source} accessibilityLabel="" style={{ width, height: width }} />
      </Animated.View>
    </Animated.View>
  );
}

export function GiftOpenImageWithHalo({ type, size }: { type: string; size: number }) {
  const halo = getGiftHaloSource(type);
  const side = getGiftType(type) === 'mooncake' ? 0.45 * size : size;
  const boxSize = halo ? size : side;
  return (
    <View className="items-center justify-center" style={{ width: boxSize, height: boxSize }}>
      {halo ? <HaloImage width={1.5 * size} source={halo} /> : null}
      <PopInView>
        <PulsingView>
          <Image
            source={getGiftImageAsset(type, 'open')}
            accessibilityLabel=""
            contentFit="contain"
            style={{ width: side, height: side }}
          />
        </PulsingView>
      </PopInView>
    </View>
  );
}
