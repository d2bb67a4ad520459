import { requireOptionalNativeModule } from 'expo';
import { TextInput } from 'react-native';
import type { Typing } from './types';

/** The functions act on the focused field. */
const native = requireOptionalNativeModule<{
  isMakingWord(): boolean;
  finishWord(): void;
  finishText(text: string): string;
  takeOut(words: string): void;
  putBack(words: string): void;
  /** Disables inline predictions: React Native reports them as if the user had typed them. */
  refuseGuesses(): void;
}>('OmbrinTyping');

native?.refuseGuesses();

/** The time until the `onChangeText` event of a corrected word has arrived. */
const CORRECTION_DELAY_MS = 20;

const COMPOSITION_CHECK_INTERVAL_MS = 100;

export const iphoneTyping: Typing = {
  // A native limit would also block the letters of an unfinished word, which may become shorter.
  supportsMaxLength: false,
  isMakingWord: () => native?.isMakingWord() ?? false,
  async waitForFinishedWord() {
    while (native?.isMakingWord()) {
      await new Promise((resolve) => setTimeout(resolve, COMPOSITION_CHECK_INTERVAL_MS));
    }
  },
  finishWord(onFinished) {
    if (!TextInput.State.currentlyFocusedInput()) {
      onFinished();
      return;
    }
    // Without this, iPhones autocorrect the last word only after the press on a button.
    native?.finishWord();
    setTimeout(onFinished, CORRECTION_DELAY_MS);
  },
  finishText(field, text) {
    if (!native || !field?.isFocused()) return text;
    return native.finishText(text) || text;
  },
  takeOut(field, text) {
    if (field?.isFocused()) native?.takeOut(text);
  },
  putBack(field, text) {
    if (field?.isFocused()) native?.putBack(text);
  },
};
