import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

const OPENING_MS = 300;

/** Has the amount take the focus whenever nothing else needs it, and with it the keypad. */
export function useTransferFocus() {
  const amount = useRef<TextInput>(null);
  const note = useRef<TextInput>(null);
  const [hasKeypad, setHasKeypad] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => {
      // Who has begun with the note goes on there.
      if (!note.current?.isFocused()) amount.current?.focus();
    }, OPENING_MS);
    const keyboard = Keyboard.addListener('keyboardDidHide', () => {
      if (note.current?.isFocused()) amount.current?.focus();
    });
    return () => {
      clearTimeout(timer);
      keyboard.remove();
    };
  }, []);

  return {
    hasKeypad,
    amountField: { ref: amount, onFocus: () => setHasKeypad(true) },
    noteField: {
      ref: note,
      onFocus: () => setHasKeypad(false),
      onBlur({ nativeEvent }: BlurEvent) {
        setHasKeypad(true);
        // In a browser the focus goes on to the next control, which keeps it.
        const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
        if (!relatedTarget) amount.current?.focus();
      },
    },
  };
}
