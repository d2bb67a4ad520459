import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/**
 * Calls `onDismiss` when the user presses Android's back button while the overlay's screen has
 * focus. Only the browser version of this hook uses the first parameter.
 */
export function useDismissOnEscapeOrBackButton(_overlay: unknown, onDismiss: () => void) {
  const navigation = useNavigation();
  const request = useEffectEvent(onDismiss);
  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      // The overlay stays mounted while another screen covers it. In that case, ignore the back
      // button.
      if (!navigation.isFocused()) return false;
      request();
      return true;
    });
    return () => subscription.remove();
  }, [navigation]);
}
