import type { TextInput } from 'react-native';

/**
 * Differences between platforms in how text fields handle unfinished words. Input methods, such as
 * those for Chinese, first insert letters and then replace them by the word that the user chooses.
 */
export interface Typing {
  /**
   * Whether the `maxLength` of a field works natively. If not, the app has to shorten the text, and
   * must not do so while a word is unfinished.
   */
  supportsMaxLength: boolean;
  /** Whether the letters that were just inserted belong to an unfinished word. */
  isMakingWord(change: { isComposing?: boolean }, letters: string): boolean;
  /**
   * Resolves when no word is unfinished. On iPhones, changing the text of a field earlier would cancel
   * the word.
   */
  waitForFinishedWord(): Promise<void>;
  /** Finishes and autocorrects the last word of the focused field, then calls `onFinished`. */
  finishWord(onFinished: () => void): void;
  /** Returns the text of a field after its last word was finished and autocorrected. */
  finishText(field: TextInput | null, text: string): string;
  /**
   * Removes a sent text from a field that is about to be cleared, but keeps what the user has typed
   * after it. A new `value` is not enough: phones ignore it if the user types meanwhile, and then
   * report the sent text again.
   */
  takeOut(field: TextInput | null, text: string): void;
  /** Inserts a text before what the user has typed meanwhile, for the same reason. */
  putBack(field: TextInput | null, text: string): void;
}
