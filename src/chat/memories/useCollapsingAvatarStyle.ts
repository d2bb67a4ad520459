import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle } from 'react-native-reanimated';

/**
 * Returns an animated style that collapses the avatar while the keyboard is open, to leave more
 * space for the list.
 */
export function useCollapsingAvatarStyle(height: number) {
  const { progress } = useReanimatedKeyboardAnimation();
  return useAnimatedStyle(() => {
    const visibleFraction = 1 - progress.value;
    return { height: height * visibleFraction, opacity: visibleFraction };
  });
}
