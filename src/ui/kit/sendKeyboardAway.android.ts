import { KeyboardController } from 'react-native-keyboard-controller';

/**
 * For a field beside which the app has keys of its own. With `inputMode="none"` it calls up no
 * keyboard, but leaves the one open that another field had, over the app's own keys.
 */
export const sendKeyboardAway = (): void => void KeyboardController.dismiss({ keepFocus: true });
