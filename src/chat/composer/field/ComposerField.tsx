import { TextInput } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FIELD_SHAPE, type ComposerFieldProps } from './composerFieldProps';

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
      onSubmitEditing={onSubmit}
      onSelectionChange={({ nativeEvent }) => onMoveCursor(nativeEvent.selection)}
      {...field}
    />
  );
}
