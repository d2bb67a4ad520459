import { Keyboard, type TextInput } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * Focuses a field and opens the keyboard. After Android's back button has closed the keyboard, the
 * field still has focus, and focusing it again does nothing. So this removes the focus first.
 */
export function focusAndOpenKeyboard(field: TextInput | null): void {
  if (!isWeb && field?.isFocused() && !Keyboard.isVisible()) field.blur();
  field?.focus();
}
