import { KeyboardEvents } from 'react-native-keyboard-controller';

/**
 * How long to wait for the keyboard, in milliseconds. If no keyboard has opened by then, the user
 * types on a hardware keyboard.
 */
const TIMEOUT_MS = 1000;

/**
 * Calls `callback` when the keyboard has opened completely, or after a timeout. Returns a function
 * that cancels the call.
 */
export function runWhenKeyboardIsOpen(callback: () => void): () => void {
  const timer = setTimeout(callback, TIMEOUT_MS);
  const listener = KeyboardEvents.addListener('keyboardDidShow', callback);
  return () => {
    clearTimeout(timer);
    listener.remove();
  };
}
