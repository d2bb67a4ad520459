import type { RefObject } from 'react';
import { Text, TextInput, type TextInputProps } from 'react-native';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { useLengthLimit } from './useLengthLimit';

interface GrowingTextInputProps extends Omit<TextInputProps, 'value' | 'multiline'> {
  ref?: RefObject<TextInput | null>;
  value: string;
  /** The classes for the padding and the font. */
  className: string;
  /**
   * Whether the field is at least as high as its placeholder. By default, an empty field has a
   * single line.
   */
  fitsPlaceholder?: boolean;
}

/**
 * A text field that grows with its text. Browsers do not enlarge text fields, so an invisible copy
 * of the text sets the height of the parent. The parent must contain nothing else.
 */
export function GrowingTextInput({
  value,
  maxLength,
  placeholder = '',
  className,
  fitsPlaceholder = false,
  onChangeText,
  onBlur,
  ...inputProps
}: GrowingTextInputProps) {
  const { colors } = useTheme();
  const limitedInputProps = useLengthLimit({ value, maxLength, onChangeText, onBlur });
  const copiedText = value || (fitsPlaceholder ? placeholder : '');
  return (
    <>
      {/* The zero-width space gives an empty last line its height. */}
      <Text aria-hidden className={`opacity-0 ${className}`}>{`${copiedText}\u200b`}</Text>
      <TextInput
        {...inputProps}
        {...limitedInputProps}
        multiline
        placeholder={placeholder}
        placeholderTextColor={rgbToHex(colors.textMuted)}
        accessibilityLabel={placeholder}
        className={`absolute inset-0 h-full w-full text-text ${className}`}
      />
    </>
  );
}
