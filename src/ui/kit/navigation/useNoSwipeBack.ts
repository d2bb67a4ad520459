import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback } from 'react';

/** How many things on a screen keep a finger from leading out of it. */
const holders = new WeakMap<object, number>();

/** Keeps the swipe that leads back off, for as long as anything on the screen wants it so. */
export function useNoSwipeBack(isOff: boolean): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      // A screen that is kept ready, or on its way out, has no options, and trying would crash it.
      if (!isOff) return undefined;
      const add = (more: number) => {
        const count = (holders.get(navigation) ?? 0) + more;
        holders.set(navigation, count);
        // eslint-disable-next-line no-restricted-syntax -- somebody is on the screen
        navigation.setOptions({ gestureEnabled: count === 0 });
      };
      add(1);
      return () => add(-1);
    }, [navigation, isOff]),
  );
}
