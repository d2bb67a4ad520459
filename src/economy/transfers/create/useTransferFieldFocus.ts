import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

/** The delay before the amount field gets the focus, so that the screen can open first. */
const FOCUS_DELAY_MS = 300;

/**
 * Whether another control has received the focus. Always false on phones, where a press on a button
 * does not move the focus.
 */
function hasFocusMovedToOtherElement({ nativeEvent }: BlurEvent): boolean {
  const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
  return !!relatedTarget;
}

/**
 * Moves the focus back to the amount when the user has finished the note. The button that sends the
 * transfer is part of the keypad for the amount, and this keypad is hidden while the user writes
 * the note.
 */
export function useTransferFieldFocus() {
  const amountInput = useRef<TextInput>(null);
  const noteInput = useRef<TextInput>(null);
  /**
   * Whether the screen shows its own number keys for the amount. Hidden while the user writes the
   * note.
   */
  const [hasKeypad, setHasKeypad] = useState(false);
  const focusAmount = () => amountInput.current?.focus();

  useEffect(() => {
    const isWritingNote = () => noteInput.current?.isFocused() ?? false;
    const timer = setTimeout(() => {
      if (!isWritingNote()) focusAmount();
    }, FOCUS_DELAY_MS);
    const keyboardListener = Keyboard.addListener('keyboardDidHide', () => {
      if (isWritingNote()) focusAmount();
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
      onBlur(event: BlurEvent) {
        setHasKeypad(true);
        if (!hasFocusMovedToOtherElement(event)) focusAmount();
      },
    },
  };
}
