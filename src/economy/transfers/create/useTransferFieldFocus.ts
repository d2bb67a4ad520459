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

/** Whether the user has switched to another browser tab or window. Always false on phones. */
const isBrowserInBackground = (): boolean =>
  typeof document !== 'undefined' && !document.hasFocus();

/**
 * Activates the amount field when the screen opens and when the user leaves the note, because the
 * keypad with the send button is only visible for the amount.
 */
export function useTransferFieldFocus() {
  const amountInput = useRef<TextInput>(null);
  const noteInput = useRef<TextInput>(null);
  /** The field that the user fills in. Undefined while the screen opens. */
  const [activeField, setActiveField] = useState<'amount' | 'note'>();

  useEffect(() => {
    if (activeField) return undefined;
    const timer = setTimeout(() => amountInput.current?.focus(), FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [activeField]);

  // Android's back button closes the keyboard, but the note keeps the focus. In all other cases, the
  // note loses the focus, and `onBlur` below handles this.
  useEffect(() => {
    if (activeField !== 'note') return undefined;
    const listener = Keyboard.addListener('keyboardDidHide', () => amountInput.current?.focus());
    return () => listener.remove();
  }, [activeField]);

  return {
    hasKeypad: activeField === 'amount',
    amountField: { ref: amountInput, onFocus: () => setActiveField('amount') },
    noteField: {
      ref: noteInput,
      onFocus: () => setActiveField('note'),
      onBlur(event: BlurEvent) {
        // Keep the note active if the user switches to another browser tab or window. When the user
        // returns, the browser focuses the note again.
        if (isBrowserInBackground()) return;
        setActiveField('amount');
        // In browsers, the user may have moved to another control with the Tab key or the mouse.
        if (!hasFocusMovedToOtherElement(event)) amountInput.current?.focus();
      },
    },
  };
}
