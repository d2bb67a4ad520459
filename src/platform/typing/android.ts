import { requireOptionalNativeModule } from 'expo';
import type { Typing } from './types';

const native = requireOptionalNativeModule<{
  takeOut(words: string): Promise<void>;
  putBack(words: string): Promise<void>;
}>('OmbrinTyping');

export const androidTyping: Typing = {
  // They take no more than fits, whatever writes into them.
  limitsFields: true,
  isMakingWord: () => false,
  whenWritten: async () => undefined,
  finishWord: (goOn) => goOn(),
  finishText: (_, text) => text,
  takeOut(field, words) {
    if (field?.isFocused()) void native?.takeOut(words);
  },
  putBack(field, words) {
    if (field?.isFocused()) void native?.putBack(words);
  },
};
