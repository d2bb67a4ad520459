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
  /** The text before the user began to compose the word, for example "ab". */
  textBefore: string;
  /** The text that the form has received, cut to the max length, for example "abwo". */
  formText: string;
}

interface TextEdit {
  textBefore: string;
  /** The new text of the field. */
  text: string;
  limit: { maxLength: number; refusesTooLongEdits: boolean };
  /** The event in which the text field has reported the edit. */
  changeEvent: { isComposing?: boolean };
}

/**
 * Returns the text for the form, cut to the max length. If the text is too long because the user
 * has not finished a word, also returns a `composition`, which lets the field show the whole text
 * until then.
 */
function limitEditedText({ textBefore, text, limit, changeEvent }: TextEdit): {
  formText: string;
  composition?: Composition;
} {
  const formText = limitEdit(textBefore, text, limit);
  const isTooLong = formText !== text;
  if (!isTooLong) return { formText };
  const { inserted } = findInsertion(textBefore, text);
  const isComposing = textComposition.isWordUnfinished(changeEvent, inserted);
  return isComposing
    ? { formText, composition: { fieldText: text, textBefore, formText } }
    : { formText };
}

/**
 * Returns the `maxLength` for platforms where the field itself has to limit the text.
 *
 * - Never less than the current length, because the field would cut its text.
 * - One more than `maxLength` if edits that are too long are refused, so that `onChangeText` is
 *   called for them.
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
 * Returns props that keep the text of a field within `maxLength`, but let the user finish a word
 * first. For example, an input method writes "woshi" before the user picks 我是, and cutting "woshi"
 * would lose the word. The form never receives a text that is too long.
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
  /**
   * The latest `onChange` event, for use in `onChangeText`, which React Native calls afterwards.
   */
  const lastChange = useRef<{ isComposing?: boolean }>({});
  // Only the default keyboard has input methods, such as those for Chinese. For other keyboard
  // types, the platform's own limit is enough.
  const canCompose = keyboardType === 'default';
  if (value === undefined || maxLength === undefined || !canCompose) {
    return { value, maxLength, onChange, onChangeText, onBlur };
  }

  // If the form has changed the text, ignore the unfinished word, which belongs to the old text.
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
      const edit = limitEditedText({
        textBefore,
        text,
        limit: { maxLength, refusesTooLongEdits },
        changeEvent: lastChange.current,
      });
      setComposition(edit.composition);
      onChangeText?.(edit.formText);
    },
    onBlur(event: BlurEvent) {
      setComposition(undefined);
      onBlur?.(event);
    },
  };
}
