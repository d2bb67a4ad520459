import { BlurView as NativeBlur, type BlurViewProps } from 'expo-blur';
// Read the context directly, because the router's own `useIsFocused` throws outside of a navigator.
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { useContext, useEffect, useReducer } from 'react';
import { AppState } from 'react-native';

/** Maximum time until iOS removes a screen from the window after another screen has covered it. */
const SCREEN_REMOVAL_TIMEOUT_MS = 1000;

/**
 * Works around a bug of iOS. iOS shows a weak blur by pausing the animation towards a full blur.
 * While the app or the screen is hidden, iOS finishes that animation, and the blur is far too
 * strong afterwards. Each change of the intensity makes iOS draw the blur again, so this component
 * changes the intensity by an invisible amount.
 */
export function Blur({ intensity = 50, ...view }: BlurViewProps) {
  const isFocused = useContext(IsFocusedContext) ?? true;
  const [redrawCount, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', redraw);
    return () => subscription.remove();
  }, []);
  // When the user swipes back, this screen becomes visible before it has focus. So redraw the blur
  // earlier, while another screen still covers this one.
  useEffect(() => {
    if (isFocused) return undefined;
    const timer = setTimeout(redraw, SCREEN_REMOVAL_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isFocused]);
  const invisibleChange = ((redrawCount % 2) * 2 + (isFocused ? 0 : 1)) / 100;
  return <NativeBlur {...view} intensity={intensity - invisibleChange} />;
}
