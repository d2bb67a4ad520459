import { BlurView as NativeBlur, type BlurViewProps } from 'expo-blur';
// Import the context, because the router's own `useIsFocused` throws if the blur is used outside of
// a navigator.
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { useContext, useEffect, useReducer } from 'react';
import { AppState } from 'react-native';

/** Maximum time until iOS removes a screen from the window after another screen has covered it. */
const SCREEN_REMOVAL_TIMEOUT_MS = 1000;

/**
 * Works around a bug of iOS: while the app or the screen is hidden, a weak blur becomes far too
 * strong. Any change of the intensity corrects the blur, even an invisible one.
 */
export function Blur({ intensity = 50, ...view }: BlurViewProps) {
  const isFocused = useContext(IsFocusedContext) ?? true;
  const [redrawCount, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', redraw);
    return () => subscription.remove();
  }, []);
  // While another screen covers this screen, iOS makes a weak blur too strong. Redraw the blur
  // before this screen has focus again, because a swipe back makes the screen visible earlier.
  useEffect(() => {
    if (isFocused) return undefined;
    const timer = setTimeout(redraw, SCREEN_REMOVAL_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isFocused]);
  const invisibleChange = ((redrawCount % 2) * 2 + (isFocused ? 0 : 1)) / 100;
  return <NativeBlur {...view} intensity={intensity - invisibleChange} />;
}
