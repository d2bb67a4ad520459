import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { textComposition } from '@/platform/typing';
import { findInsertion, limitEdit } from './limitEdit';

export interface LimitedTextProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /**
   * Whether to reject an edit that makes the text too long. By default, the inserted text is cut.
   */
  refusesTooLongEdits?: boolean;
}

/**
 * A word that the input method is still composing, and that makes the text too long. For example,
 * the user writes "woshi" after "ab", to pick 我是, and the max length is 4.
 */
interface Composition {
  /** The whole text in the field, which may be too long, for example "abwoshi". */
  fieldText: string;
  /** The text before the user began to write the word, for example "ab". */
  textBefore: string;
  /** The text that the form has received, cut to the max length, for example "abwo". */
  formText: string;
}

/**
 * Returns the `maxLength` for platforms where the field itself has to limit the text. Never returns
 * less than the current length, because the field would cut its text. If edits that are too long
 * are refused as a whole, one more character is allowed, so that `onChangeText` can detect them.
 */
function getNativeMaxLength(
  value: string,
  maxLength: number,
  refusesTooLongEdits: boolean,
): number {
  if (value.length >= maxLength) return value.length;
  return refusesTooLongEdits ? maxLength + 1 : maxLength;
}

/**
 * Returns props for a text field that keep its text within `maxLength`, but let the user finish a
 * word first: an input method writes "woshi" before the user picks 我是. If the field cut the text
 * before that, the word would be lost. The form never receives a text that is too long.
 */
export function useLengthLimit({
  value,
  maxLength,
  refusesTooLongEdits = false,
  keyboardType = 'default',
  onChange,
  onChangeText,
  onBlur,
}: LimitedTextProps): TextInputProps {
  const [composition, setComposition] = useState<Composition>();
  /** The last event of the text field. React Native calls `onChange` before `onChangeText`. */
  const lastChange = useRef<{ isComposing?: boolean }>({});
  // Only the default keyboard composes words. For other keyboard types, the platform's own limit is
  // enough.
  if (value === undefined || maxLength === undefined || keyboardType !== 'default') {
    return { value, maxLength, onChange, onChangeText, onBlur };
  }

  // If the form has changed the text itself, ignore the composition, which belongs to the old text.
  const currentComposition = composition?.formText === value ? composition : undefined;
  const textBefore = currentComposition?.textBefore ?? value;

  return {
    value: currentComposition?.fieldText ?? value,
    maxLength: textComposition.supportsMaxLength
      ? getNativeMaxLength(value, maxLength, refusesTooLongEdits)
      : undefined,
    onChange(event: TextInputChangeEvent) {
      // Only browsers set `isComposing`, so the property is missing in React Native's types.
      lastChange.current = event.nativeEvent as { isComposing?: boolean };
      onChange?.(event);
    },
    onChangeText(text) {
      const formText = limitEdit(textBefore, text, { maxLength, refusesTooLongEdits });
      const isTooLong = formText !== text;
      // While the user composes a word, the field keeps the whole text, even if it is too long.
      const isComposing =
        isTooLong &&
        textComposition.isWordUnfinished(
          lastChange.current,
          findInsertion(textBefore, text).inserted,
        );
      setComposition(isComposing ? { fieldText: text, textBefore, formText } : undefined);
      onChangeText?.(formText);
    },
    onBlur(event: BlurEvent) {
      setComposition(undefined);
      onBlur?.(event);
    },
  };
}
