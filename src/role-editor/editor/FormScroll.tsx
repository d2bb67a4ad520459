import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { FORM_FRAME, type FormScrollProps } from './formScrollProps';

/** A long form, whose field in use stays above the keyboard. */
export const FormScroll = ({ foot, children }: FormScrollProps) => (
  <KeyboardAwareScrollView
    bottomOffset={24}
    keyboardShouldPersistTaps="handled"
    showsVerticalScrollIndicator={false}
    style={[FORM_FRAME, { flex: 1 }]}
    contentContainerStyle={{ paddingBottom: foot }}
  >
    {children}
  </KeyboardAwareScrollView>
);
