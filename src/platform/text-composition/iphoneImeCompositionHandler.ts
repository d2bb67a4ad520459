import { requireOptionalNativeModule } from 'expo';
import { TextInput } from 'react-native';
import type { ImeCompositionHandler } from './types';

/**
 * The app's native module, which works on the focused text field. Undefined in older builds. Do not
 * rename the functions, because installed builds use these names.
 */
const nativeTextInputModule = requireOptionalNativeModule<{
  /** Whether the user is composing a word with an input method. */
  isMakingWord(): boolean;
  /** Autocorrects the last word. The corrected text arrives in a later `onChangeText` event. */
  finishWord(): void;
  /**
   * Autocorrects the last word, and returns the field's new text immediately. If the field does not
   * contain `text`, because the user has typed more, changes nothing and returns `text`.
   */
  finishText(text: string): string;
  /** Removes a prefix. Waits until the user has finished composing a word. */
  takeOut(prefix: string): void;
  /** Inserts a prefix on a line of its own. Waits like `takeOut`. */
  putBack(prefix: string): void;
  refuseGuesses(): void;
}>('OmbrinTyping');

// Turn off the inline predictions of iOS in all text fields, because React Native reports them like
// typed text.
nativeTextInputModule?.refuseGuesses();

const COMPOSITION_CHECK_INTERVAL_MS = 100;

/**
 * How long `finishWord` waits for the `onChangeText` event of an autocorrected word. There is no
 * event if the keyboard corrects nothing. If the event takes longer, the app uses the uncorrected
 * word.
 */
const AUTOCORRECTION_DELAY_MS = 20;

export const iphoneImeCompositionHandler: ImeCompositionHandler = {
  // Do not use the field's native limit. It would block further letters of an unfinished word,
  // although the finished word may be shorter.
  supportsMaxLength: false,
  isWordUnfinished: () => nativeTextInputModule?.isMakingWord() ?? false,
  /** Also resolves when the field loses focus, because iOS then finishes the word. */
  async waitForFinishedWord() {
    while (nativeTextInputModule?.isMakingWord()) {
      await new Promise((resolve) => setTimeout(resolve, COMPOSITION_CHECK_INTERVAL_MS));
    }
  },
  finishWord(onFinished) {
    if (!TextInput.State.currentlyFocusedInput()) {
      onFinished();
      return;
    }
    // Make the iPhone autocorrect the last word now. Otherwise, the iPhone would correct the word
    // only after the button's action, which would use the uncorrected text. Builds without the
    // native module also need the delay, because the iPhone then corrects the word just after the
    // touch.
    nativeTextInputModule?.finishWord();
    setTimeout(onFinished, AUTOCORRECTION_DELAY_MS);
  },
  finishText(field, text) {
    if (!nativeTextInputModule || !field?.isFocused()) return text;
    return nativeTextInputModule.finishText(text) || text;
  },
  // If the field is not focused, `removePrefix` and `insertPrefix` have nothing to do, because React
  // Native then applies the new `value` that the caller sets.
  removePrefix(field, text) {
    if (field?.isFocused()) nativeTextInputModule?.takeOut(text);
  },
  insertPrefix(field, text) {
    if (field?.isFocused()) nativeTextInputModule?.putBack(text);
  },
};
