import { requireOptionalNativeModule } from 'expo';
import { TextInput } from 'react-native';
import type { Typing } from './types';

const native = requireOptionalNativeModule<{
  isMakingWord(): boolean;
  finishWord(): void;
  finishText(text: string): string;
  takeOut(words: string): void;
  putBack(words: string): void;
  /** Fields hold only what was written, and not what the keyboard believes will come next. */
  refuseGuesses(): void;
}>('OmbrinTyping');

native?.refuseGuesses();

/** By then the app has heard of the word that the keyboard put right. */
const LATE_CHANGE_MS = 20;

/** Until an input method is asked again whether it has finished its word. */
const MAKING_MS = 100;

export const iphoneTyping: Typing = {
  // A field's own limit would stop the letters that a shorter word is made of.
  limitsFields: false,
  isMakingWord: () => native?.isMakingWord() ?? false,
  async whenWritten() {
    while (native?.isMakingWord()) await new Promise((resolve) => setTimeout(resolve, MAKING_MS));
  },
  // An iPhone corrects the last word only after the press that ends it.
  finishWord(goOn) {
    if (!TextInput.State.currentlyFocusedInput()) {
      goOn();
      return;
    }
    native?.finishWord();
    setTimeout(goOn, LATE_CHANGE_MS);
  },
  finishText: (field, text) => (field?.isFocused() && native?.finishText(text)) || text,
  takeOut(field, words) {
    if (field?.isFocused()) native?.takeOut(words);
  },
  putBack(field, words) {
    if (field?.isFocused()) native?.putBack(words);
  },
};
