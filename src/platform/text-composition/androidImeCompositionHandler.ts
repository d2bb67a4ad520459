import { requireOptionalNativeModule } from 'expo';
import type { ImeCompositionHandler } from './types';

/**
 * Native functions that remove or insert words at the beginning of the focused text field. React
 * Native ignores a new `value` while the user is typing.
 */
const nativeTextInputModule = requireOptionalNativeModule<{
  takeOut(words: string): Promise<void>;
  putBack(words: string): Promise<void>;
}>('OmbrinTyping');

export const androidImeCompositionHandler: ImeCompositionHandler = {
  supportsMaxLength: true,
  isWordUnfinished: () => false,
  waitForFinishedWord: async () => undefined,
  finishWord: (onFinished) => onFinished(),
  finishText: (_field, text) => text,
  removePrefix(field, text) {
    if (field?.isFocused()) void nativeTextInputModule?.takeOut(text);
  },
  insertPrefix(field, text) {
    if (field?.isFocused()) void nativeTextInputModule?.putBack(text);
  },
};
