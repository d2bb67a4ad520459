import { TextInput } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { MAX_FIELD_LINES, TEXT_FIELD_CLASSES, type ComposerFieldProps } from './composerFieldProps';
import { getTextFieldHeight } from './fieldHeight';

/** The text field of the composer. The return key sends the text. */
export function ComposerField({ onMoveCursor, onSubmit, ...field }: ComposerFieldProps) {
  const { colors, colorScheme } = useTheme();
  return (
    <TextInput
      multiline
      returnKeyType="send"
      submitBehavior="submit"
      keyboardAppearance={colorScheme}
      placeholderTextColor={rgbToHex(colors.textMuted)}
      accessibilityLabel={field.placeholder}
      className={`flex-1 text-text ${TEXT_FIELD_CLASSES}`}
      style={{ maxHeight: getTextFieldHeight(MAX_FIELD_LINES) }}
      onSubmitEditing={onSubmit}
      onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
      {...field}
    />
  );
}
