import { useEffect, useLayoutEffect, useRef } from 'react';
import { codegenNativeCommands, Modal, TextInput } from 'react-native';
import type { PlatformModalProps } from './platformModalProps';

type FocusedField = ReturnType<typeof TextInput.State.currentlyFocusedInput>;

/**
 * The command `focus` of Android's native text field. Unlike React Native's method of the same name,
 * it opens the keyboard even if the field already has focus.
 */
const nativeCommands = codegenNativeCommands<{
  focus: (field: NonNullable<FocusedField>) => void;
}>({ supportedCommands: ['focus'] });

/**
 * How long to wait before trying to open the keyboard again. By then, the modal's window is in
 * front, even on slow phones.
 */
const OPEN_KEYBOARD_RETRY_DELAY_MS = 300;

/**
 * Returns a function that opens the keyboard. Call it when the modal has appeared, because Android
 * opens no keyboard for a field that gets the focus before the modal's window is in front.
 */
function useKeyboardOpener(visible: boolean): () => void {
  const previouslyFocusedField = useRef<FocusedField>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Remember which field behind the modal has the focus, so that `openKeyboard` can ignore this
  // field. Fields in the modal get the focus only later, when Android has created their views.
  useLayoutEffect(() => {
    if (visible) previouslyFocusedField.current = TextInput.State.currentlyFocusedInput();
  }, [visible]);
  useEffect(() => () => clearTimeout(timer.current), [visible]);

  const openKeyboard = () => {
    const field = TextInput.State.currentlyFocusedInput();
    if (field && field !== previouslyFocusedField.current) nativeCommands.focus(field);
  };
  return () => {
    // Try twice, because the keyboard cannot open before the modal is in front, which takes longer
    // on slow phones.
    openKeyboard();
    clearTimeout(timer.current);
    timer.current = setTimeout(openKeyboard, OPEN_KEYBOARD_RETRY_DELAY_MS);
  };
}

/** Wraps React Native's modal, and opens the keyboard for a field with `autoFocus`. */
export function PlatformModal({ visible = true, ...modal }: PlatformModalProps) {
  const openKeyboard = useKeyboardOpener(visible);
  return <Modal {...modal} visible={visible} onShow={openKeyboard} />;
}
