import { useEffect, useRef } from 'react';
import { Keyboard, type ScrollView } from 'react-native';

/** For a page that ends with its text fields: they stay in sight when the keyboard takes its room. */
export function useFieldsInSight() {
  const ref = useRef<ScrollView>(null);
  useEffect(() => {
    // On iPhones the page has made room before the keyboard is there.
    const keyboard = Keyboard.addListener('keyboardDidShow', () => ref.current?.scrollToEnd());
    return () => keyboard.remove();
  }, []);
  return {
    ref,
    onLayout(): void {
      // Browsers see to it by themselves.
      if (Keyboard.isVisible()) ref.current?.scrollToEnd();
    },
  };
}
