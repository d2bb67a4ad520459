import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { typing } from '@/platform/typing';

export interface LimitedTextProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /**
   * Whether to reject an edit that makes the text too long. By default, the inserted text is cut.
   */
  refusesTooLongEdits?: boolean;
}

/** A word that the input method is still composing, and that makes the text too long. */
interface Composition {
  /** The text in the field, which may be too long. */
  fieldText: string;
  /** The text before the composition began. */
  textBefore: string;
  /** The part of the text that the form has received, which is never too long. */
  formText: string;
}

function countEqualCharacters(one: string, other: string): number {
  let length = 0;
  while (length < one.length && one[length] === other[length]) length += 1;
  return length;
}

/** Finds the text that an edit has inserted, and the unchanged text before and after it. */
function findInsertion(before: string, after: string) {
  const start = countEqualCharacters(before, after);
  const reverseRest = (text: string) => text.slice(start).split('').reverse().join('');
  const end = after.length - countEqualCharacters(reverseRest(before), reverseRest(after));
  return { head: after.slice(0, start), inserted: after.slice(start, end), tail: after.slice(end) };
}

/** Cuts the inserted text until the whole text fits. Does not change the text around it. */
function cutInsertion(before: string, after: string, maxLength: number): string {
  const { head, inserted, tail } = findInsertion(before, after);
  const freeLength = Math.max(0, maxLength - head.length - tail.length);
  // An emoji can consist of two UTF-16 code units. If the cut has separated them, remove the first
  // unit.
  const fittingText = inserted.slice(0, freeLength).replace(/[\ud800-\udbff]$/, '');
  return head + fittingText + tail;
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
    maxLength: typing.supportsMaxLength
      ? getNativeMaxLength(value, maxLength, refusesTooLongEdits)
      : undefined,
    onChange(event: TextInputChangeEvent) {
      // Only browsers set `isComposing`, so the property is missing in React Native's types.
      lastChange.current = event.nativeEvent as { isComposing?: boolean };
      onChange?.(event);
    },
    onChangeText(text) {
      const isTooLong = text.length > maxLength && text.length > textBefore.length;
      if (!isTooLong) {
        setComposition(undefined);
        onChangeText?.(text);
        return;
      }
      const formText = refusesTooLongEdits ? textBefore : cutInsertion(textBefore, text, maxLength);
      const { inserted } = findInsertion(textBefore, text);
      const isComposing = typing.isMakingWord(lastChange.current, inserted);
      setComposition(isComposing ? { fieldText: text, textBefore, formText } : undefined);
      onChangeText?.(formText);
    },
    onBlur(event: BlurEvent) {
      setComposition(undefined);
      onBlur?.(event);
    },
  };
}
