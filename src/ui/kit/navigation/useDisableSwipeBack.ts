import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback } from 'react';

/** For each screen, how many components have disabled the swipe back. */
const disableCounts = new WeakMap<object, number>();

/**
 * Disables the gesture that swipes back to the previous screen, while any component on the screen
 * asks for that.
 */
export function useDisableSwipeBack(isDisabled: boolean): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      // Setting options on a preloaded screen, or one that is closing, would crash. So only a call
      // with `isDisabled` does it.
      if (!isDisabled) return undefined;
      const changeCount = (difference: number) => {
        const count = (disableCounts.get(navigation) ?? 0) + difference;
        disableCounts.set(navigation, count);
        // eslint-disable-next-line no-restricted-syntax -- the screen has focus here
        navigation.setOptions({ gestureEnabled: count === 0 });
      };
      changeCount(1);
      return () => changeCount(-1);
    }, [navigation, isDisabled]),
  );
}
