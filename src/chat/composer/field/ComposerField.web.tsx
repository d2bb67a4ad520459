import {
  Text,
  TextInput,
  View,
  type NativeSyntheticEvent,
  type TextInputKeyPressEventData,
} from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { MAX_FIELD_LINES, TEXT_FIELD_CLASSES, type ComposerFieldProps } from './composerFieldProps';
import { getTextFieldHeight } from './fieldHeight';

/**
 * The key code that browsers report for all keys that an input method handles, such as an input
 * method for Chinese.
 */
const IME_KEY_CODE = 229;

/**
 * Whether a key press sends the text. While an input method is composing a word, Enter only
 * confirms that word.
 */
function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  const isUsedByInputMethod = isComposing || keyCode === IME_KEY_CODE;
  return key === 'Enter' && !shiftKey && !isUsedByInputMethod;
}

/**
 * The text field of the composer. Enter sends the text, and Shift+Enter starts a new line. In
 * browsers, a text field does not grow with its text, so an invisible copy of the text determines
 * the height.
 */
export function ComposerField({ onMoveCursor, onSubmit, ...field }: ComposerFieldProps) {
  const { colors } = useTheme();

  const onKeyPress = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    // In browsers, the type of `nativeEvent` is wrong: React Native passes the browser's own
    // `KeyboardEvent`.
    const keyboardEvent = event.nativeEvent as unknown as KeyboardEvent;
    if (!isSendKey(keyboardEvent)) return;
    event.preventDefault();
    onSubmit();
  };

  return (
    <View
      className="flex-1 overflow-hidden"
      style={{ maxHeight: getTextFieldHeight(MAX_FIELD_LINES) }}
    >
      <Text aria-hidden className={`invisible ${TEXT_FIELD_CLASSES}`}>
        {/*
         * End the invisible copy of the text with a zero-width space. Otherwise an empty last line
         * would have no height.
         */}
        {`${field.value}\u200b`}
      </Text>
      <TextInput
        multiline
        enterKeyHint="send"
        placeholderTextColor={rgbToHex(colors.textMuted)}
        accessibilityLabel={field.placeholder}
        className={`absolute inset-0 h-full w-full text-text ${TEXT_FIELD_CLASSES}`}
        onKeyPress={onKeyPress}
        onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
        {...field}
      />
    </View>
  );
}
