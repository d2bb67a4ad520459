import { KeyboardController } from 'react-native-keyboard-controller';

/**
 * Hides the keyboard for a field that has its own keypad. On Android, `inputMode="none"` keeps the
 * keyboard from opening, but does not close a keyboard that another field has opened.
 */
export const hideAndroidKeyboard = (): void => void KeyboardController.dismiss({ keepFocus: true });
