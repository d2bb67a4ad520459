import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { textComposition } from '@/platform/text-composition';
import { limitEditedText, splitAtInsertedText } from './limitEditedText';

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
interface ImeComposition {
  /** The whole text in the field, which may be too long, for example "abwoshi". */
  fieldText: string;
  /** The text before the user began to compose the word, for example "ab". */
  textBefore: string;
  /** The text that the form has received, cut to the max length, for example "abwo". */
  formText: string;
}

interface TextLimits {
  maxLength: number;
  refusesTooLongEdits: boolean;
}

/** The `onChange` event of an edit. Only browsers set `isComposing`. */
interface TextChangeEvent {
  isComposing?: boolean;
}

interface EditResult {
  /** The text for the form, which is never too long. */
  formText: string;
  /** Set if the field must show a longer text until the user has finished a word. */
  composition?: ImeComposition;
}

/** Limits the text of a field after an edit, but lets the user finish a word first. */
function limitUnlessComposing(
  textBefore: string,
  fieldText: string,
  limits: TextLimits,
  event: TextChangeEvent,
): EditResult {
  const formText = limitEditedText(textBefore, fieldText, limits);
  if (formText === fieldText) return { formText };
  const { inserted } = splitAtInsertedText(textBefore, fieldText);
  const isWordUnfinished = textComposition.isWordUnfinished(event, inserted);
  if (!isWordUnfinished) return { formText };
  return { formText, composition: { fieldText, textBefore, formText } };
}

/**
 * Returns the `maxLength` for platforms where the field itself has to limit the text.
 *
 * - Never less than the current length, because the field would cut its text.
 * - One more than `maxLength` if edits that are too long are refused, so that `onChangeText` is
 *   called for them.
 */
function getNativeMaxLength(value: string, { maxLength, refusesTooLongEdits }: TextLimits): number {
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
  const [composition, setComposition] = useState<ImeComposition>();
  /** React Native calls `onChange` before `onChangeText`, which needs this event. */
  const lastEvent = useRef<TextChangeEvent>({});
  // Only the default keyboard has input methods, such as those for Chinese. For other keyboard
  // types, the platform's own limit is enough.
  const canCompose = keyboardType === 'default';
  if (value === undefined || maxLength === undefined || !canCompose) {
    return { value, maxLength, onChange, onChangeText, onBlur };
  }

  const limits = { maxLength, refusesTooLongEdits };
  // If the form has changed the text, ignore the unfinished word, which belongs to the old text.
  const currentComposition = composition?.formText === value ? composition : undefined;
  const textBefore = currentComposition?.textBefore ?? value;

  return {
    value: currentComposition?.fieldText ?? value,
    maxLength: textComposition.supportsMaxLength ? getNativeMaxLength(value, limits) : undefined,
    onChange(event: TextInputChangeEvent) {
      // React Native's types lack the browsers' property `isComposing`.
      lastEvent.current = event.nativeEvent as TextChangeEvent;
      onChange?.(event);
    },
    onChangeText(fieldText) {
      const edit = limitUnlessComposing(textBefore, fieldText, limits, lastEvent.current);
      setComposition(edit.composition);
      onChangeText?.(edit.formText);
    },
    onBlur(event: BlurEvent) {
      setComposition(undefined);
      onBlur?.(event);
    },
  };
}
