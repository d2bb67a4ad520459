import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { imeCompositionHandler } from '@/platform/text-composition';
import { getNativeMaxLength, limitTextEdit, type UnfinishedTextEdit } from './limitTextEdit';

export interface LengthLimitedInputProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /**
   * Whether to reject an edit that makes the text too long. By default, the inserted text is
   * shortened to fit. Only for fields with the default `keyboardType`.
   */
  refusesTooLongEdits?: boolean;
}

/** The `onChange` event of an edit. Only browsers set `isComposing`. */
interface TextChangeEvent {
  isComposing?: boolean;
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
  const [storedEdit, setStoredEdit] = useState<UnfinishedTextEdit>();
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
  // Ignore the stored edit if the form has replaced the text since then.
  const unfinishedEdit = storedEdit?.formText === value ? storedEdit : undefined;

  return {
    value: unfinishedEdit?.fieldText ?? value,
    maxLength: imeCompositionHandler.supportsMaxLength
      ? getNativeMaxLength(value, limits)
      : undefined,
    onChange(event: TextInputChangeEvent) {
      // The cast adds `isComposing`, which browsers set, but which React Native's types lack.
      lastEvent.current = event.nativeEvent as TextChangeEvent;
      onChange?.(event);
    },
    onChangeText(fieldText) {
      const textBefore = unfinishedEdit?.textBefore ?? value;
      const edit = limitTextEdit(textBefore, fieldText, limits, (letters) =>
        imeCompositionHandler.isWordUnfinished(lastEvent.current, letters),
      );
      setStoredEdit(edit.kind === 'unfinished' ? edit : undefined);
      onChangeText?.(edit.formText);
    },
    onBlur(event: BlurEvent) {
      setStoredEdit(undefined);
      onBlur?.(event);
    },
  };
}
