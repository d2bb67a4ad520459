import { useEffect, useRef, useState } from 'react';
import { Keyboard, type BlurEvent, type TextInput } from 'react-native';

/** The delay before the amount field gets the focus, so that the screen can open first. */
const FOCUS_DELAY_MS = 300;

/**
 * Whether the focus has moved to another control, for example because the user has pressed it.
 * Always false on phones, where a press does not move the focus.
 */
function hasFocusMoved({ nativeEvent }: BlurEvent): boolean {
  const { relatedTarget } = nativeEvent as { relatedTarget?: unknown };
  return !!relatedTarget;
}

/**
 * Controls the focus of the transfer screen. Moves the focus to the amount field after the screen
 * has opened, unless the user is already writing the note.
 */
export function useTransferFieldFocus() {
  const amountInput = useRef<TextInput>(null);
  const noteInput = useRef<TextInput>(null);
  /** The field that the user fills in. Undefined until the screen has opened. */
  const [activeField, setActiveField] = useState<'amount' | 'note'>();

  useEffect(() => {
    const isWritingNote = () => noteInput.current?.isFocused() ?? false;
    const timer = setTimeout(() => {
      if (!isWritingNote()) amountInput.current?.focus();
    }, FOCUS_DELAY_MS);
    // If the user closes the phone's keyboard while writing the note, move the focus back to the
    // amount.
    const keyboardListener = Keyboard.addListener('keyboardDidHide', () => {
      if (isWritingNote()) amountInput.current?.focus();
    });
    return () => {
      clearTimeout(timer);
      keyboardListener.remove();
    };
  }, []);

  return {
    /** Whether the screen shows its number keys, which are for the amount. */
    hasKeypad: activeField === 'amount',
    amountField: { ref: amountInput, onFocus: () => setActiveField('amount') },
    noteField: {
      ref: noteInput,
      onFocus: () => setActiveField('note'),
      onBlur(event: BlurEvent) {
        // When the user leaves the note, show the number keys, because they contain the button that
        // sends the transfer.
        setActiveField('amount');
        if (!hasFocusMoved(event)) amountInput.current?.focus();
      },
    },
  };
}
