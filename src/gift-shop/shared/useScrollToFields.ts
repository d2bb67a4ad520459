import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { Keyboard, type ScrollView } from 'react-native';

/**
 * Keeps the text fields at the end of a screen visible when the keyboard opens. Returns props for
 * the scroll view.
 */
export function useScrollToFields() {
  const ref = useRef<ScrollView>(null);
  const listenForKeyboard = useCallback(() => {
    // On iPhones, the layout changes before the keyboard counts as visible, so `onLayout` is not
    // enough.
    const keyboardListener = Keyboard.addListener('keyboardDidShow', () =>
      ref.current?.scrollToEnd(),
    );
    return () => keyboardListener.remove();
  }, []);
  // Only listen while the screen has the focus, because other screens open the keyboard, too.
  useFocusEffect(listenForKeyboard);
  return {
    ref,
    onLayout(): void {
      // Browsers scroll by themselves. There, the keyboard never counts as visible.
      if (Keyboard.isVisible()) ref.current?.scrollToEnd();
    },
  };
}
