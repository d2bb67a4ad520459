import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

const OPENING_MS = 300;

/**
 * Moves the focus to the amount field, which opens the number keys, unless the user is writing the
 * note.
 */
export function useTransferFocus() {
  const amount = useRef<TextInput>(null);
  const note = useRef<TextInput>(null);
  const [hasKeypad, setHasKeypad] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => {
      // Do not interrupt a user who has already begun with the note.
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
        // In browsers, a press on another control moves the focus there. Let that control keep it.
        const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
        if (!relatedTarget) amount.current?.focus();
      },
    },
  };
}
