import { useNavigation } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';

/**
 * Gives Android's back key to a screen while it is in view; without `onPress` it leads back as always.
 * Whoever came last is asked first, so the screen comes once, and before the sheets that stand in it.
 */
export function useBackKey(onPress: (() => void) | undefined): void {
  const navigation = useNavigation();
  const press = useEffectEvent(() => {
    if (!onPress || !navigation.isFocused()) return false;
    onPress();
    return true;
  });
  useLayoutEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => press());
    return () => subscription.remove();
  }, [navigation]);
}
