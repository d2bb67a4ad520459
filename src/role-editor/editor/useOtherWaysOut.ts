import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler } from 'react-native';

/** Ways out beside those that ask about unsaved changes: Android's back key leaves at once. */
export function useOtherWaysOut({ leave }: { isChanged: boolean; leave: () => void }): void {
  useFocusEffect(
    useCallback(() => {
      const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
        leave();
        return true;
      });
      return () => subscription.remove();
    }, [leave]),
  );
}
