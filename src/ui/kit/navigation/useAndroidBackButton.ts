import { useNavigation } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * Overrides Android's back button while the screen has focus. If `onPress` is undefined, the button
 * goes back as usual. Subscribes only once, in a layout effect. Android calls the latest listener
 * first, so a sheet that opens later can override the button again.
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
