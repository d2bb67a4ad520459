import type { TextInput } from 'react-native';

/**
 * How text fields handle unfinished words, which differs between platforms. With input methods such
 * as those for Chinese, the user first types letters, and then replaces them with a word. This is
 * called composition.
 */
export interface ImeCompositionHandler {
  /**
   * Whether text fields can use the native `maxLength`. Otherwise, the app must shorten the text
   * itself, but not while the user is composing a word.
   */
  supportsMaxLength: boolean;
  /** Whether the letters that were inserted last belong to an unfinished word. */
  isWordUnfinished(change: { isComposing?: boolean }, letters: string): boolean;
  /**
   * Resolves when the user has finished the current word. Wait for this before changing the field's
   * text, because iPhones would delete an unfinished word. There is no timeout.
   */
  waitForFinishedWord(): Promise<void>;
  /**
   * Calls `onFinished`. On iPhones, first lets the keyboard autocorrect the last word, which causes
   * a short delay. If the field and its text are known, use `finishText` instead, which has no
   * delay. In browsers, there must be no delay, because `onFinished` may open a file chooser, which
   * is only allowed during a press.
   */
  finishWord(onFinished: () => void): void;
  /**
   * Ends the composition of the last word in a field, and applies the keyboard's autocorrection.
   * Returns the corrected text of the field. On Android and in browsers, does nothing and returns
   * `text` unchanged.
   */
  finishText(field: TextInput | null, text: string): string;
  /**
   * Removes a sent text from a field, and keeps what the user has typed after it. Setting a new
   * `value` is not enough: phones ignore it while the user is typing, and then report the sent text
   * again. Does nothing if the field is not focused, because a new `value` then works.
   */
  removePrefix(field: TextInput | null, text: string): void;
  /**
   * Inserts a text at the beginning of the focused field, for example a message that could not be
   * sent. The caller must also set the new `value`, which phones ignore while the user is typing.
   * Does nothing if the field is not focused, because the new `value` is then sufficient.
   */
  insertPrefix(field: TextInput | null, text: string): void;
}
