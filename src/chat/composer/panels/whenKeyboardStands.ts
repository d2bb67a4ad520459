import { KeyboardEvents } from 'react-native-keyboard-controller';

/** If no keyboard has appeared by then, the user types on a hardware keyboard. */
const PATIENCE_MS = 1000;

/** Calls once the keyboard that is on its way stands. Answers how to call it off. */
export function whenKeyboardStands(go: () => void): () => void {
  const timer = setTimeout(go, PATIENCE_MS);
  const listener = KeyboardEvents.addListener('keyboardDidShow', go);
  return () => {
    clearTimeout(timer);
    listener.remove();
  };
}
