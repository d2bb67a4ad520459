import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler } from 'react-native';

interface BackGesture {
  /** What Android's back button does while the gesture is off. Nothing, without it. */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

/** Lets the phone's own ways back lead out of a screen, or keeps them from it. */
export function useHandleBackGesture({ handleBack, gestureEnabled = false }: BackGesture): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      // A screen that is kept ready, or on its way out, has no options, and trying would crash it.
      navigation.setOptions({ gestureEnabled });
      if (gestureEnabled) return undefined;
      const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
        handleBack?.();
        return true;
      });
      return () => subscription.remove();
    }, [navigation, gestureEnabled, handleBack]),
  );
}
