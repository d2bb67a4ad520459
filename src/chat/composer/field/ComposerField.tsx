import { TextInput } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FIELD_SHAPE, MOST_LINES, type ComposerFieldProps } from './composerFieldProps';
import { getFieldHeight } from './fieldHeight';

/** Where the user writes. The return key sends. */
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
      className={`flex-1 text-text ${FIELD_SHAPE}`}
      style={{ maxHeight: getFieldHeight(MOST_LINES) }}
      onSubmitEditing={onSubmit}
      onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
      {...field}
    />
  );
}
