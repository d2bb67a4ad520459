import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import type { FormScrollViewProps } from './formScrollViewProps';

/**
 * A scrolling page with text fields. It keeps the focused field above the keyboard. Use `style`,
 * because class names have no effect.
 */
export const FormScrollView = ({ style, freeSpaceBelow = 0, ...page }: FormScrollViewProps) => (
  <KeyboardAwareScrollView
    bottomOffset={24}
    extraKeyboardSpace={-freeSpaceBelow}
    keyboardShouldPersistTaps="handled"
    style={[{ flex: 1 }, style]}
    {...page}
  />
);
