import type { TextInput } from 'react-native';

/**
 * How a platform handles composition: with Chinese and similar input methods, the user first types
 * letters, and then replaces them with a word.
 */
export interface ImeCompositionHandler {
  /**
   * Whether text fields can use the native `maxLength`. Otherwise, the app must shorten the text
   * itself, but not while the user is composing a word.
   */
  supportsMaxLength: boolean;
  /**
   * Whether an input method may still replace `letters`, the text that was inserted last. Always
   * false on Android.
   */
  isWordUnfinished(change: { isComposing?: boolean }, letters: string): boolean;
  /**
   * On iPhones, waits without a timeout until the user has finished composing a word with an input
   * method. Await this before changing the field's text, because iPhones would delete the word.
   */
  waitForFinishedWord(): Promise<void>;
  /**
   * Calls `onFinished`, on iPhones after the keyboard has autocorrected the last word. This takes a
   * moment, so use `finishText` instead if the field and its text are known. Browsers must call
   * `onFinished` immediately, because they open file choosers only during a press.
   */
  finishWord(onFinished: () => void): void;
  /**
   * On iPhones, finishes and autocorrects the last word in a field. Returns the corrected text of
   * the field, or `text` if nothing has changed.
   */
  finishText(field: TextInput | null, text: string): string;
  /**
   * Removes a sent text from the focused field, and keeps what the user has typed after it. Call
   * this in addition to setting a new `value`, which phones ignore while the user is typing.
   */
  removePrefix(field: TextInput | null, text: string): void;
  /**
   * Inserts a text at the beginning of the focused field. Call this in addition to setting the new
   * `value`, which phones ignore while the user is typing.
   */
  insertPrefix(field: TextInput | null, text: string): void;
}
