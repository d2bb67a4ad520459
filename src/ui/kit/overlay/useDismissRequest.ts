import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** Hears the back button while the overlay is shown, and keeps it from the screen below. */
export function useDismissRequest(_overlay: unknown, onRequest: () => void) {
  const request = useEffectEvent(onRequest);
  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      request();
      return true;
    });
    return () => subscription.remove();
  }, []);
}
