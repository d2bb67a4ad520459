import { useRef, useState } from 'react';
import type { BlurEvent, TextInputChangeEvent, TextInputProps } from 'react-native';
import { imeCompositionHandler } from '@/platform/text-composition';
import { getNativeMaxLength, limitTextEdit, type UnfinishedTextEdit } from './limitTextEdit';

export interface LengthLimitedInputProps extends Pick<
  TextInputProps,
  'value' | 'maxLength' | 'keyboardType' | 'onChange' | 'onChangeText' | 'onBlur'
> {
  /**
   * Whether to reject an edit that makes the text too long, instead of shortening the inserted
   * text. Has an effect only with the default `keyboardType`.
   */
  refusesTooLongEdits?: boolean;
}

/** The `onChange` event of an edit. Only browsers set `isComposing`. */
interface TextChangeEvent {
  isComposing?: boolean;
}

/**
 * Limits the text of a field to `maxLength`, except while the user is composing a word. Even then, the
 * text that the form receives never grows beyond `maxLength`. For example, with a `maxLength` of 3:
 *
 * | the user               | field | form |
 * | ---------------------- | ----- | ---- |
 * | types "woshi" for 我是 | woshi | wos  |
 * | chooses 我是           | 我是  | 我是 |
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
