import { requireOptionalNativeModule } from 'expo';
import { TextInput } from 'react-native';
import type { TextComposition } from './types';

/**
 * Native functions that act on the focused text field. Undefined in older builds. Their names
 * cannot change, because installed builds contain them.
 */
const nativeTyping = requireOptionalNativeModule<{
  /** Whether the user is composing a word with an input method. */
  isMakingWord(): boolean;
  /** Commits the composed word and applies the autocorrection. */
  finishWord(): void;
  /** Does the same as `finishWord`, and returns the corrected text. */
  finishText(text: string): string;
  /**
   * Removes a text from the beginning of the field. If the user is composing a word, waits until
   * the word is finished.
   */
  takeOut(text: string): void;
  /**
   * Puts a text back at the beginning of the field. If the user is composing a word, waits until
   * the word is finished.
   */
  putBack(text: string): void;
  /**
   * Disables inline predictions, because React Native reports them like text that the user has
   * typed.
   */
  refuseGuesses(): void;
}>('OmbrinTyping');

// This applies to all text fields of the app, so call it once, when the app loads this file.
nativeTyping?.refuseGuesses();

/** How often to check whether the user has finished composing a word. */
const COMPOSITION_CHECK_INTERVAL_MS = 100;

/**
 * How long to wait for the `onChangeText` event of an autocorrected word. If the event takes longer,
 * the app uses the word without its correction.
 */
const AUTOCORRECTION_DELAY_MS = 20;

export const iphoneTextComposition: TextComposition = {
  // Do not use the native limit. It would block letters of an unfinished word, although the word
  // may become shorter when the user has finished it.
  supportsMaxLength: false,
  isWordUnfinished: () => nativeTyping?.isMakingWord() ?? false,
  /** Also resolves when the field loses its focus, because this finishes the word. */
  async waitForFinishedWord() {
    while (nativeTyping?.isMakingWord()) {
      await new Promise((resolve) => setTimeout(resolve, COMPOSITION_CHECK_INTERVAL_MS));
    }
  },
  finishWord(onFinished) {
    if (!TextInput.State.currentlyFocusedInput()) {
      onFinished();
      return;
    }
    // Finish the word now. Otherwise, iPhones autocorrect it only after the press that has called
    // this function.
    nativeTyping?.finishWord();
    setTimeout(onFinished, AUTOCORRECTION_DELAY_MS);
  },
  finishText(field, text) {
    if (!nativeTyping || !field?.isFocused()) return text;
    return nativeTyping.finishText(text) || text;
  },
  removePrefix(field, text) {
    if (field?.isFocused()) nativeTyping?.takeOut(text);
  },
  insertPrefix(field, text) {
    if (field?.isFocused()) nativeTyping?.putBack(text);
  },
};
