import { BlurView as PassingBlur, type BlurViewProps } from 'expo-blur';
// The package's own door to it wants a navigator around every blur.
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { useContext, useEffect, useReducer } from 'react';
import { AppState } from 'react-native';

/**
 * An iPhone makes a weaker blur by stopping a full one on its way, and takes that to its end while the
 * app or the screen is out of sight. A strength that differs by a hair has it drawn anew.
 */
export function Blur({ intensity = 50, ...view }: BlurViewProps) {
  const isInView = useContext(IsFocusedContext) ?? true;
  const [returns, noteReturn] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') noteReturn();
    });
    return () => subscription.remove();
  }, []);
  const hairs = (returns % 2) * 2 + (isInView ? 0 : 1);
  return <PassingBlur {...view} intensity={intensity - hairs / 100} />;
}
