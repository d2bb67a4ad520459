// Import `NavigationContext` from its own file, because the package's main entry point would also
// load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { useCallback, useContext, useSyncExternalStore } from 'react';

/**
 * Whether the screen around this component has the focus. Always true outside of the navigator,
 * where `useIsFocused` of the router would throw.
 */
export function useIsScreenFocused(): boolean {
  const screen = useContext(NavigationContext);
  const subscribe = useCallback(
    (onChange: () => void) => {
      const unsubscribeFocus = screen?.addListener('focus', onChange);
      const unsubscribeBlur = screen?.addListener('blur', onChange);
      return () => {
        unsubscribeFocus?.();
        unsubscribeBlur?.();
      };
    },
    [screen],
  );
  return useSyncExternalStore(subscribe, () => screen?.isFocused() ?? true);
}
