import { router, useFocusEffect, useNavigation } from 'expo-router';
import type { ParamListBase, StackNavigationState } from 'expo-router/react-navigation';
import { useCallback } from 'react';

/** By then the list stands still. */
const PAUSE = 500;

/**
 * Keeps the screen of the next chat ready out of sight, so that pressing a row has only to fill it.
 */
export function useSpareChat(): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      const timer = setTimeout(() => {
        const stack = navigation.getParent()?.getState() as
          StackNavigationState<ParamListBase> | undefined;
        if (stack?.preloadedRoutes.length === 0) router.prefetch('/chat');
      }, PAUSE);
      return () => clearTimeout(timer);
    }, [navigation]),
  );
}
