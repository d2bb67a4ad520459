import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';

/** How far the keyboard has risen, below zero. An iPhone tells of the end at once, and animates what follows. */
export const useKeyboardHeight = () => useReanimatedKeyboardAnimation().height;
