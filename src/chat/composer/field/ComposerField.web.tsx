import {
  Text,
  TextInput,
  View,
  type NativeSyntheticEvent,
  type TextInputKeyPressEventData,
} from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FIELD_CLASS, MAX_LINES, type ComposerFieldProps } from './composerFieldProps';
import { getTextFieldHeight } from './fieldHeight';

/** The key code of all keys that an input method handles. */
const INPUT_METHOD_KEY_CODE = 229;

/** Whether a key sends the text. In input methods, Enter only confirms a word. */
function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  const isUsedByInputMethod = isComposing || keyCode === INPUT_METHOD_KEY_CODE;
  return key === 'Enter' && !shiftKey && !isUsedByInputMethod;
}

/**
 * The text field of the composer. Enter sends the text, and Shift+Enter adds a line. A text field
 * in a browser does not grow with its text, so an invisible copy of the text determines the height.
 */
export function ComposerField({ onMoveCursor, onSubmit, ...field }: ComposerFieldProps) {
  const { colors } = useTheme();

  const onKeyPress = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    // In browsers, React Native passes the original event, whatever its type says.
    const keyboardEvent = event.nativeEvent as unknown as KeyboardEvent;
    if (!isSendKey(keyboardEvent)) return;
    event.preventDefault();
    onSubmit();
  };

  return (
    <View className="flex-1 overflow-hidden" style={{ maxHeight: getTextFieldHeight(MAX_LINES) }}>
      <Text aria-hidden className={`invisible ${FIELD_CLASS}`}>
        {/* The zero-width space gives an empty last line its height. */}
        {`${field.value}\u200b`}
      </Text>
      <TextInput
        multiline
        enterKeyHint="send"
        placeholderTextColor={rgbToHex(colors.textMuted)}
        accessibilityLabel={field.placeholder}
        className={`absolute inset-0 h-full w-full text-text ${FIELD_CLASS}`}
        onKeyPress={onKeyPress}
        onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
        {...field}
      />
    </View>
  );
}
