import { TextInput, type TextInputProps } from 'react-native';
import { cn } from '@/core/app';
import { rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import type { FullscreenFieldId } from './fullscreenFieldId';
import { InputWithFullscreenEditor } from './InputWithFullscreenEditor';
import { useLengthLimit, type LengthLimitedInputProps } from './useLengthLimit';
import { useRunAfterAutocorrection } from './useRunAfterAutocorrection';

export interface ThemedInputProps
  extends TextInputProps, Pick<LengthLimitedInputProps, 'refusesTooLongEdits'> {
  /**
   * Id of the field in the full-screen editor. If set, the field has a button that opens this
   * editor.
   */
  fullscreenEditId?: FullscreenFieldId;
  fullscreenPlaceholder?: string;
  /**
   * Pass `default` to draw a border around the field. Despite its name, `default` is not used
   * automatically: without a `type`, the field has no border.
   */
  type?: 'default';
}

/** Reports only whole numbers. An empty field counts as 0. */
function callOnChangeIfWholeNumber(text: string, onChangeText?: (text: string) => void) {
  if (text === '') onChangeText?.('0');
  else if (!text.includes('.') && !Number.isNaN(Number(text))) onChangeText?.(text);
}

export function ThemedInput({
  fullscreenEditId,
  fullscreenPlaceholder,
  keyboardType = 'default',
  onChangeText,
  refusesTooLongEdits,
  type,
  className,
  placeholderTextColor,
  style,
  ...inputProps
}: ThemedInputProps) {
  const { colors } = useTheme();
  const limit = useLengthLimit({ ...inputProps, refusesTooLongEdits, keyboardType, onChangeText });
  const submitAfterWord = useRunAfterAutocorrection(inputProps.onSubmitEditing);
  const input = {
    ...inputProps,
    ...limit,
    onSubmitEditing: inputProps.onSubmitEditing && submitAfterWord,
  };
  const placeholderColor = placeholderTextColor ?? rgbToRgba(colors.textMuted, 0.8);

  if (fullscreenEditId) {
    return (
      <InputWithFullscreenEditor
        {...input}
        inputId={fullscreenEditId}
        editorPlaceholder={fullscreenPlaceholder}
        keyboardType={keyboardType}
        placeholderTextColor={placeholderColor}
        className={className}
        style={style}
      />
    );
  }
  return (
    <TextInput
      {...input}
      keyboardType={keyboardType}
      onChangeText={
        keyboardType === 'numeric'
          ? (text) => callOnChangeIfWholeNumber(text, onChangeText)
          : input.onChangeText
      }
      placeholderTextColor={placeholderColor}
      className={cn(
        'min-h-12 text-base leading-5 text-text',
        type === 'default' && 'rounded-md border border-border p-2 focus:border-primary',
        className,
      )}
      style={[{ textAlignVertical: 'center', includeFontPadding: false }, style]}
    />
  );
}
