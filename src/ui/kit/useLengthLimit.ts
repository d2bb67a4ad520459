import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { imeCompositionHandler } from '@/platform/text-composition';
import { enforceMaxTextLength, splitAtInsertedText } from './enforceMaxTextLength';

export interface LengthLimitedInputProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /**
   * Whether to reject an edit that makes the text too long. By default, the inserted text is
   * shortened to fit.
   */
  refusesTooLongEdits?: boolean;
}

/**
 * A word that the user is still typing with an input method. In the examples below, the max length
 * is 4, and the user has typed "ab" and then "woshi", which the input method will replace with 我是.
 */
interface ImeComposition {
  /**
   * The whole text in the field, for example "abwoshi". Includes the unfinished word, so the text
   * may be longer than the max length.
   */
  fieldText: string;
  /** The text before the user began to compose the word, for example "ab". */
  textBefore: string;
  /**
   * The text that the form receives while the user is still composing the word. This is `fieldText`
   * with the unfinished word cut to fit the max length, for example "abwo". With
   * `refusesTooLongEdits`, it is `textBefore`.
   */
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

/**
 * Returns the `maxLength` for the native text field:
 * - If the text already has the max length or more, returns the length of the text. The field then
 *   keeps the whole text, and blocks further letters.
 * - If the text is shorter, returns the max length. With `refusesTooLongEdits`, returns one more,
 *   so that the app notices and refuses edits that are too long.
 *
 * If the text already has the max length, an extra character would be visible for a moment before
 * the app refuses it. So the field itself blocks it. The disadvantage: if the user replaces a
 * selected part of such a text by pasting a longer one, the field shortens the pasted text, and the
 * app cannot refuse the edit.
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
}: LengthLimitedInputProps): TextInputProps {
  const [composition, setComposition] = useState<ImeComposition>();
  /**
   * The event of the last edit. `onChangeText` needs this event, but React Native passes it only to
   * `onChange`, which it always calls first.
   */
  const lastEvent = useRef<TextChangeEvent>({});
  // Only the default keyboard lets users compose words, for example in Chinese. For all other
  // keyboards, the field's own `maxLength` is enough.
  const canCompose = keyboardType === 'default';
  if (value === undefined || maxLength === undefined || !canCompose) {
    return { value, maxLength, onChange, onChangeText, onBlur };
  }

  const limits = { maxLength, refusesTooLongEdits };
  // If the form has replaced the text in the meantime, the unfinished word is no longer valid.
  const currentComposition = composition?.formText === value ? composition : undefined;
  const textBefore = currentComposition?.textBefore ?? value;

  return {
    value: currentComposition?.fieldText ?? value,
    maxLength: imeCompositionHandler.supportsMaxLength
      ? getNativeMaxLength(value, limits)
      : undefined,
    onChange(event: TextInputChangeEvent) {
      // The cast adds `isComposing`, which browsers set, but which React Native's types lack.
      lastEvent.current = event.nativeEvent as TextChangeEvent;
      onChange?.(event);
    },
    onChangeText(fieldText) {
      const formText = enforceMaxTextLength(textBefore, fieldText, limits);
      const isWordUnfinished = () => {
        const { inserted } = splitAtInsertedText(textBefore, fieldText);
        return imeCompositionHandler.isWordUnfinished(lastEvent.current, inserted);
      };
      // If the text is too long, but the user is still composing a word, let the field keep the
      // whole text until the word is finished.
      const keepsWholeText = formText !== fieldText && isWordUnfinished();
      setComposition(keepsWholeText ? { fieldText, textBefore, formText } : undefined);
      onChangeText?.(formText);
    },
    onBlur(event: BlurEvent) {
      setComposition(undefined);
      onBlur?.(event);
    },
  };
}
