import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import type { FieldScrollProps } from './fieldScrollProps';

/** A page with fields, the one in use above the keyboard. It reads styles, and no class names. */
export const FieldScroll = ({ style, alreadyFree = 0, ...page }: FieldScrollProps) => (
  <KeyboardAwareScrollView
    bottomOffset={24}
    extraKeyboardSpace={-alreadyFree}
    keyboardShouldPersistTaps="handled"
    style={[{ flex: 1 }, style]}
    {...page}
  />
);
