import { requireOptionalNativeModule } from 'expo';
import { TextInput } from 'react-native';
import type { PlatformTyping } from './types';

/** Native functions that act on the focused text field. */
const native = requireOptionalNativeModule<{
  isMakingWord(): boolean;
  finishWord(): void;
  finishText(text: string): string;
  takeOut(words: string): void;
  putBack(words: string): void;
  /**
   * Disables inline predictions, because React Native reports them like text that the user has
   * typed.
   */
  refuseGuesses(): void;
}>('OmbrinTyping');

native?.refuseGuesses();

/** How long it takes until the `onChangeText` event of an autocorrected word arrives. */
const CORRECTION_DELAY_MS = 20;

const COMPOSITION_CHECK_INTERVAL_MS = 100;

export const iphoneTyping: PlatformTyping = {
  // The native limit would block letters of an unfinished word, although the chosen word may be
  // shorter.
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
    // Finish the word now. Otherwise, iPhones autocorrect it only after the user has pressed a
    // button.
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
