import { Keyboard, type TextInput } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * Gives a field the focus, and the user the keyboard. Android's back key sends the keyboard away and
 * leaves the field its focus; asking for that again would do nothing.
 */
export function openKeyboard(field: TextInput | null): void {
  if (!isWeb && field?.isFocused() && !Keyboard.isVisible()) field.blur();
  field?.focus();
}
