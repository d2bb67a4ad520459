import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { Keyboard, type ScrollView } from 'react-native';

/**
 * Scrolls to the text fields at the end of a screen when the keyboard opens. Returns props for the
 * scroll view.
 */
export function useScrollToFields() {
  const ref = useRef<ScrollView>(null);
  const listenForKeyboard = useCallback(() => {
    // On iPhones, the layout changes before the keyboard is reported as visible. Therefore, scroll
    // after this event as well as after `onLayout`.
    const keyboardListener = Keyboard.addListener('keyboardDidShow', () =>
      ref.current?.scrollToEnd(),
    );
    return () => keyboardListener.remove();
  }, []);
  // Listen only while the screen has the focus, because the keyboard may also open on other
  // screens.
  useFocusEffect(listenForKeyboard);
  return {
    ref,
    onLayout(): void {
      // Only needed on phones. Browsers never report the keyboard as visible, and scroll to the
      // text field themselves.
      if (Keyboard.isVisible()) ref.current?.scrollToEnd();
    },
  };
}
