import type { ScrollViewProps } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';

/** A page with fields, the one in use above the keyboard. It reads styles, and no class names. */
export const FieldScroll = ({ style, ...page }: Omit<ScrollViewProps, 'ref'>) => (
  <KeyboardAwareScrollView
    bottomOffset={24}
    keyboardShouldPersistTaps="handled"
    style={[{ flex: 1 }, style]}
    {...page}
  />
);
