import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

/** The delay before the amount field gets the focus, so that the screen can open first. */
const FOCUS_DELAY_MS = 300;

/**
 * Moves the focus to the amount field, unless the user is writing the note. The focus opens the
 * number keys.
 */
export function useTransferFocus() {
  const amountInput = useRef<TextInput>(null);
  const noteInput = useRef<TextInput>(null);
  const [hasKeypad, setHasKeypad] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => {
      // Do not interrupt a user who has already begun to write the note.
      if (!noteInput.current?.isFocused()) amountInput.current?.focus();
    }, FOCUS_DELAY_MS);
    // If the user closes the phone's keyboard while writing the note, move the focus back to the
    // amount.
    const keyboardListener = Keyboard.addListener('keyboardDidHide', () => {
      if (noteInput.current?.isFocused()) amountInput.current?.focus();
    });
    return () => {
      clearTimeout(timer);
      keyboardListener.remove();
    };
  }, []);

  return {
    hasKeypad,
    amountField: { ref: amountInput, onFocus: () => setHasKeypad(true) },
    noteField: {
      ref: noteInput,
      onFocus: () => setHasKeypad(false),
      onBlur({ nativeEvent }: BlurEvent) {
        setHasKeypad(true);
        // In browsers, a press on another control moves the focus to that control. Do not take the
        // focus away from it.
        const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
        if (!relatedTarget) amountInput.current?.focus();
      },
    },
  };
}
