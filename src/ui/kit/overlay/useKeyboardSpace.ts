import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle } from 'react-native-reanimated';

/**
 * A style that keeps the bottom of a view above the keyboard. What the view leaves free at the
 * bottom of the screen anyway need not be added.
 */
export function useKeyboardSpace(alreadyFree = 0) {
  const { height } = useReanimatedKeyboardAnimation();
  return useAnimatedStyle(() => ({ paddingBottom: Math.max(0, -height.value - alreadyFree) }));
}
