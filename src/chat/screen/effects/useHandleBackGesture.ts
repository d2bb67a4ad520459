import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler } from 'react-native';
import { useNoSwipeBack } from '@/ui/kit/navigation/useNoSwipeBack';

interface BackGesture {
  /** What Android's back button does while the gesture is off. Nothing, without it. */
  handleBack?: () => void;
  gestureEnabled?: boolean;
}

/** Lets the phone's own ways back lead out of a screen, or keeps them from it. */
export function useHandleBackGesture({ handleBack, gestureEnabled = false }: BackGesture): void {
  useNoSwipeBack(!gestureEnabled);
  useFocusEffect(
    useCallback(() => {
      if (gestureEnabled) return undefined;
      const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
        handleBack?.();
        return true;
      });
      return () => subscription.remove();
    }, [gestureEnabled, handleBack]),
  );
}
