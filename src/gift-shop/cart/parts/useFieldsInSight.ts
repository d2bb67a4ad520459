import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { Keyboard, type ScrollView } from 'react-native';

/** For a page that ends with its text fields: they stay in sight when the keyboard takes its room. */
export function useFieldsInSight() {
  const ref = useRef<ScrollView>(null);
  const follow = useCallback(() => {
    // On iPhones the page has made room before the keyboard is there.
    const keyboard = Keyboard.addListener('keyboardDidShow', () => ref.current?.scrollToEnd());
    return () => keyboard.remove();
  }, []);
  // A page above this one has a keyboard of its own.
  useFocusEffect(follow);
  return {
    ref,
    onLayout(): void {
      // Browsers see to it by themselves.
      if (Keyboard.isVisible()) ref.current?.scrollToEnd();
    },
  };
}
