import { useNavigation } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * On this screen, Android's back button calls `onPress`, if given, instead of going back.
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
