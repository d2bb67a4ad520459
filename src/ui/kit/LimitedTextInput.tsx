import type { RefObject } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { useLengthLimit } from './useLengthLimit';
import { useRunAfterAutocorrection } from './useRunAfterAutocorrection';

interface LimitedTextInputProps extends TextInputProps {
  ref?: RefObject<TextInput | null>;
}

/**
 * A text field whose `maxLength` does not interrupt a word that the user is still composing, such as
 * "woshi" for 我是. Calls `onSubmitEditing` after the keyboard has corrected the last word.
 */
export function LimitedTextInput({ onSubmitEditing, ...input }: LimitedTextInputProps) {
  const limitedInput = useLengthLimit(input);
  const submitAfterWord = useRunAfterAutocorrection(onSubmitEditing);
  return (
    <TextInput {...input} {...limitedInput} onSubmitEditing={onSubmitEditing && submitAfterWord} />
  );
}
