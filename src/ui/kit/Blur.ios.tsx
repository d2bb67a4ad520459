import { BlurView as NativeBlur, type BlurViewProps } from 'expo-blur';
// The package's own door to it wants a navigator around every blur.
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { useContext, useEffect, useReducer } from 'react';
import { AppState } from 'react-native';

/** By then a covered screen has left the window. */
const COVERED_MS = 1000;

/**
 * An iPhone makes a weak blur by pausing the animation towards a full one, and finishes that
 * animation while the app or the screen is out of sight. A slightly different intensity has it
 * drawn anew.
 */
export function Blur({ intensity = 50, ...view }: BlurViewProps) {
  const isInView = useContext(IsFocusedContext) ?? true;
  const [changes, noteChange] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', noteChange);
    return () => subscription.remove();
  }, []);
  // A swipe back shows the screen before the app hears of it. What has changed by then is drawn first.
  useEffect(() => {
    if (isInView) return undefined;
    const timer = setTimeout(noteChange, COVERED_MS);
    return () => clearTimeout(timer);
  }, [isInView]);
  const hairs = (changes % 2) * 2 + (isInView ? 0 : 1);
  return <NativeBlur {...view} intensity={intensity - hairs / 100} />;
}
