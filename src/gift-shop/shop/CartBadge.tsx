/*
 * Draws the count on a round badge that grows with the number of digits, and animates its scale
 * whenever the count changes.
 */
import { useEffect } from 'react';
import { Text } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { cn } from '@/core/app';
import { rgbToHex, useTheme } from '@/ui/theme';

/**
 * For each half of the jump, up and down, so a whole jump takes 240 milliseconds.
 */
const HALF_JUMP_TIMING = { duration: 120, easing: Easing.out(Easing.quad) };

/**
 * 9 gets a circle of 24 pixels, 10 a circle of 28, and 100 a badge 40 wide, which starts further
 * left to make room.
 */
const getBadgeSizeClass = (count: number): string => {
  if (count < 10) return 'left-14 h-6 w-6';
  return count < 100 ? 'left-14 h-7 w-7' : 'left-[46px] h-7 w-10';
};

/** Shows how many gifts are in the cart. The badge jumps when the number changes. */
export function CartBadge({ count }: { count: number }) {
  const { colors } = useTheme();
  const scale = useSharedValue(1);
  useEffect(() => {
    scale.value = withSequence(withTiming(1.2, HALF_JUMP_TIMING), withTiming(1, HALF_JUMP_TIMING));
  }, [scale, count]);
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));

  // Return only after the hooks, which must run on every render. The component stays mounted at 0,
  // so the badge also jumps when the first gift is added.
  return count <= 0 ? null : (
    <Animated.View
      pointerEvents="none"
      className={cn(
        'absolute -top-0.5 items-center justify-center rounded-full bg-[#FF6F9E]',
        getBadgeSizeClass(count),
      )}
      style={[{ boxShadow: `0 0 0 2px ${rgbToHex(colors.background)}` }, style]}
    >
      <Text
        allowFontScaling={false}
        className="text-white [font-size:16px] [line-height:20px]"
        style={{ fontFamily: 'Quicksand' }}
      >
        {count}
      </Text>
    </Animated.View>
  );
}
