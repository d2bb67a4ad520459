import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

/** The delay before the amount field gets the focus, so that the screen can open first. */
const FOCUS_DELAY_MS = 300;

/**
 * Whether a field has lost the focus to another control. Only browsers report that control: on
 * phones, a press on a button does not move the focus.
 */
function hasFocusMovedToControl({ nativeEvent }: BlurEvent): boolean {
  const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
  return !!relatedTarget;
}

/**
 * Controls the focus of the transfer screen, which has a field for the amount and a field for the
 * note. The screen shows its own number keys while the amount has the focus, and these keys include
 * the button that sends the transfer. So the focus moves to the amount:
 * - after the screen has opened, unless the user is already writing the note
 * - when the user closes the phone's keyboard while writing the note
 * - when the note loses the focus, unless another control has received it
 */
export function useTransferFieldFocus() {
  const amountInput = useRef<TextInput>(null);
  const noteInput = useRef<TextInput>(null);
  /**
   * Whether the screen shows its own number keys, which are for the amount. True from the first
   * focus of the amount, except while the user writes the note.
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
        if (!hasFocusMovedToControl(event)) focusAmount();
      },
    },
  };
}
