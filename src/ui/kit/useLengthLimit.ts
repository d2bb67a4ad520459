import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { typing } from '@/platform/typing';
import { findInsertion, fitText } from './fitText';

export interface LimitedTextProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /** Refuses as a whole what is too long, in place of cutting it. */
  refusesLonger?: boolean;
}

/** A word that is longer than its field as long as it is being made. */
interface Making {
  text: string;
  /** The field before the word was begun. */
  before: string;
  /** What the form has of it. */
  given: string;
}

/**
 * What a field takes that limits itself: never less than it has, because it would cut that. It takes
 * one letter too many where the whole edit is to be refused for it.
 */
function getOwnLimit(value: string, maxLength: number, refusesLonger: boolean): number {
  if (value.length >= maxLength) return value.length;
  return refusesLonger ? maxLength + 1 : maxLength;
}

/**
 * Keeps a field's text within its length, but not before a word is finished: an input method writes
 * "woshi" to make 我是 of it, and a field that is cut meanwhile loses the word. The form never gets
 * more than it wants.
 */
export function useLengthLimit({
  value,
  maxLength,
  refusesLonger = false,
  keyboardType = 'default',
  onChange,
  onChangeText,
  onBlur,
}: LimitedTextProps): TextInputProps {
  const [making, setMaking] = useState<Making>();
  const change = useRef<{ isComposing?: boolean }>({});
  const own = { value, maxLength, onChange, onChangeText, onBlur };
  // Other keyboards write what is typed.
  if (value === undefined || maxLength === undefined || keyboardType !== 'default') return own;

  const current = making?.given === value ? making : undefined;
  const before = current?.before ?? value;

  return {
    value: current?.text ?? value,
    maxLength: typing.limitsFields ? getOwnLimit(value, maxLength, refusesLonger) : undefined,
    onChange(event: TextInputChangeEvent) {
      change.current = event.nativeEvent as { isComposing?: boolean };
      onChange?.(event);
    },
    onChangeText(text) {
      const isTooLong = text.length > maxLength && text.length > before.length;
      const given = !isTooLong ? text : refusesLonger ? before : fitText(before, text, maxLength);
      const goesOn =
        isTooLong && typing.isMakingWord(change.current, findInsertion(before, text).inserted);
      setMaking(goesOn ? { text, before, given } : undefined);
      onChangeText?.(given);
    },
    onBlur(event: BlurEvent) {
      setMaking(undefined);
      onBlur?.(event);
    },
  };
}
