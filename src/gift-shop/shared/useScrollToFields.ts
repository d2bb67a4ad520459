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
    // On iPhones, `onLayout` below does not scroll, because the layout changes before
    // `Keyboard.isVisible` returns true. So also scroll when the keyboard has opened.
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
