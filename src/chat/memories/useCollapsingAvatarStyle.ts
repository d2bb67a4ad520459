import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle } from 'react-native-reanimated';

/**
 * Returns an animated style for the avatar. While the keyboard is open, the style hides the avatar,
 * so that the list has more space.
 */
export function useCollapsingAvatarStyle(height: number) {
  const { progress } = useReanimatedKeyboardAnimation();
  return useAnimatedStyle(() => {
    const visibleFraction = 1 - progress.value;
    return { height: height * visibleFraction, opacity: visibleFraction };
  });
}
