/** What the keyboard has not finished yet, and who keeps a field's text within its length. */
export interface Typing {
  /** The field does so itself before its text changes, also while a word is being made. */
  limitsFields: boolean;
  /** Whether an input method still makes a word of the letters that have just come. */
  isMakingWord(change: { isComposing?: boolean }, letters: string): boolean;
  /** Goes on when the field in use has its last word as the user means it. */
  finishWord(goOn: () => void): void;
}
