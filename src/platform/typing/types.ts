import type { TextInput } from 'react-native';

/** What the keyboard has not finished yet, and who keeps a field's text within its length. */
export interface Typing {
  /** The field does so itself before its text changes, also while a word is being made. */
  limitsFields: boolean;
  /** Whether an input method still makes a word of the letters that have just come. */
  isMakingWord(change: { isComposing?: boolean }, letters: string): boolean;
  /**
   * Waits until no input method makes a word any more. An iPhone breaks one off when the app changes the
   * text around it.
   */
  whenWritten(): Promise<void>;
  /** Goes on when the field in use has its last word as the user means it. */
  finishWord(goOn: () => void): void;
  /** The text that stands in a field, with its last word as the user means it. */
  finishText(field: TextInput | null, text: string): string;
  /**
   * Takes words out of a field that is about to be empty, and leaves there what was written after them.
   * Phones ignore a new `value` that comes after the next letter, and tell of the old words once more.
   */
  takeOut(field: TextInput | null, words: string): void;
  /** Puts words that come with a new `value` before what is being written, for the same reason. */
  putBack(field: TextInput | null, words: string): void;
}
