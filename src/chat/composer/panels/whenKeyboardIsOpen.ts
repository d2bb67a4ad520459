import { KeyboardEvents } from 'react-native-keyboard-controller';

/**
 * If no keyboard has appeared after this time, in milliseconds, the user types on a hardware
 * keyboard.
 */
const TIMEOUT_MS = 1000;

/**
 * Calls `callback` when the keyboard has opened completely, or after a timeout. Returns a function
 * that cancels the call.
 */
export function whenKeyboardIsOpen(callback: () => void): () => void {
  const timer = setTimeout(callback, TIMEOUT_MS);
  const listener = KeyboardEvents.addListener('keyboardDidShow', callback);
  return () => {
    clearTimeout(timer);
    listener.remove();
  };
}
