import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import { useAnimatedStyle } from 'react-native-reanimated';

/** The avatar has this height, and gives it to what is being written while the keyboard is up. */
export function useAvatarRoom(height: number) {
  const { progress } = useReanimatedKeyboardAnimation();
  return useAnimatedStyle(() => {
    const share = 1 - progress.value;
    return { height: height * share, opacity: share };
  });
}
