import {
  Text,
  TextInput,
  View,
  type NativeSyntheticEvent,
  type TextInputKeyPressEventData,
} from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FIELD_SHAPE, MOST_LINES, type ComposerFieldProps } from './composerFieldProps';
import { getFieldHeight } from './fieldHeight';

/** Enter also chooses a word of an input method, which must not send. */
function isSendKey({ key, shiftKey, isComposing, keyCode }: KeyboardEvent): boolean {
  return key === 'Enter' && !shiftKey && !isComposing && keyCode !== 229;
}

/**
 * Where the user writes. Enter sends, with Shift it breaks the line. Browsers do not let a text
 * field grow with its text, so the same text stands unseen behind it and holds the room.
 */
export function ComposerField({ onMoveCursor, onSubmit, ...field }: ComposerFieldProps) {
  const { colors } = useTheme();

  const onKeyPress = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    if (!isSendKey(event.nativeEvent as unknown as KeyboardEvent)) return;
    event.preventDefault();
    onSubmit();
  };

  return (
    <View className="flex-1 overflow-hidden" style={{ maxHeight: getFieldHeight(MOST_LINES) }}>
      <Text aria-hidden className={`invisible ${FIELD_SHAPE}`}>
        {`${field.value}\u200b`}
      </Text>
      <TextInput
        multiline
        enterKeyHint="send"
        placeholderTextColor={rgbToHex(colors.textMuted)}
        accessibilityLabel={field.placeholder}
        className={`absolute inset-0 h-full w-full text-text ${FIELD_SHAPE}`}
        onKeyPress={onKeyPress}
        onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
        {...field}
      />
    </View>
  );
}
