import { useNavigation } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * Calls `onPress` when the user presses Android's back button on this screen. If `onPress` is
 * undefined, the button goes back as usual.
 *
 * The listener must be added early (in a layout effect) and only once. Android calls the newest
 * listener first, and a sheet that opens later must get the event before this screen.
 */
export function useAndroidBackButton(onPress: (() => void) | undefined): void {
  const navigation = useNavigation();
  const handleBack = useEffectEvent(() => {
    if (!onPress || !navigation.isFocused()) return false;
    onPress();
    return true;
  });
  useLayoutEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => handleBack());
    return () => subscription.remove();
  }, [navigation]);
}
