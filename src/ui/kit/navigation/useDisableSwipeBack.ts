import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback } from 'react';

/** For each screen, the number of components that have disabled the swipe-back gesture. */
const disableCountByScreen = new WeakMap<object, number>();

/**
 * Disables the gesture that swipes back to the previous screen, while at least one component on the
 * screen passes `true`.
 */
export function useDisableSwipeBack(isDisabled: boolean): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      // If nothing is disabled, do not call `setOptions`, which crashes on a preloaded or closing
      // screen.
      if (!isDisabled) return undefined;
      const changeCount = (difference: number) => {
        const count = (disableCountByScreen.get(navigation) ?? 0) + difference;
        disableCountByScreen.set(navigation, count);
        // eslint-disable-next-line no-restricted-syntax -- the screen has focus here
        navigation.setOptions({ gestureEnabled: count === 0 });
      };
      changeCount(1);
      return () => changeCount(-1);
    }, [navigation, isDisabled]),
  );
}
