import { useNavigation } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * Overrides Android's back button while the screen has focus. If `onPress` is undefined, the button
 * goes back as usual. Android calls the latest listener first. So this hook subscribes only once,
 * in a layout effect, and sheets within the screen can override the button later.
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
