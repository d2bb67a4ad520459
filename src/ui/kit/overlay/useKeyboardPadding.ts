import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle } from 'react-native-reanimated';

/**
 * Returns a style that keeps the bottom of a view above the keyboard. `freeSpaceBelow` is the space
 * below the view that the keyboard may cover, in points.
 */
export function useKeyboardPadding(freeSpaceBelow = 0) {
  const { height } = useReanimatedKeyboardAnimation();
  return useAnimatedStyle(() => ({ paddingBottom: Math.max(0, -height.value - freeSpaceBelow) }));
}
