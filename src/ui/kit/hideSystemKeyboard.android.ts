import { KeyboardController } from 'react-native-keyboard-controller';

/**
 * Hides the keyboard for a field with a keypad of its own. `inputMode="none"` does not open the
 * keyboard, but on Android, it does not close one that another field has opened.
 */
export const hideSystemKeyboard = (): void => void KeyboardController.dismiss({ keepFocus: true });
