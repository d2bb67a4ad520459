import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import type { FieldScrollProps } from './fieldScrollProps';

/**
 * A scrolling page with text fields. It keeps the focused field above the keyboard. Style it with
 * `style`: class names have no effect.
 */
export const FieldScroll = ({ style, alreadyFree = 0, ...page }: FieldScrollProps) => (
  <KeyboardAwareScrollView
    bottomOffset={24}
    extraKeyboardSpace={-alreadyFree}
    keyboardShouldPersistTaps="handled"
    style={[{ flex: 1 }, style]}
    {...page}
  />
);
