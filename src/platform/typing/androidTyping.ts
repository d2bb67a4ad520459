import { requireOptionalNativeModule } from 'expo';
import type { PlatformTyping } from './types';

/** Native functions that act on the focused text field. */
const native = requireOptionalNativeModule<{
  takeOut(words: string): Promise<void>;
  putBack(words: string): Promise<void>;
}>('OmbrinTyping');

export const androidTyping: PlatformTyping = {
  supportsMaxLength: true,
  isWordUnfinished: () => false,
  waitForFinishedWord: async () => undefined,
  finishWord: (onFinished) => onFinished(),
  finishText: (_field, text) => text,
  removePrefix(field, text) {
    if (field?.isFocused()) void native?.takeOut(text);
  },
  insertPrefix(field, text) {
    if (field?.isFocused()) void native?.putBack(text);
  },
};
