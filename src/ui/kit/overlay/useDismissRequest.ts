import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** Hears the back button while the overlay's screen is in view, and keeps it from what is below. */
export function useDismissRequest(_overlay: unknown, onRequest: () => void) {
  const navigation = useNavigation();
  const request = useEffectEvent(onRequest);
  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      // The screen stays where it is while others are opened above it.
      if (!navigation.isFocused()) return false;
      request();
      return true;
    });
    return () => subscription.remove();
  }, [navigation]);
}
