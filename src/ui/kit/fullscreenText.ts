import { accountAtom, store } from '@/core/state';
import type { FullscreenEditId } from './fullscreenEdit';

/** A text that is passed to the full-screen editor. */
interface FullscreenText {
  inputId: FullscreenEditId;
  text: string;
  onSave: (text: string) => void;
}

const passedTextAtom = accountAtom<FullscreenText | null>(null);

/**
 * Passes a text to the full-screen editor. A URL parameter would keep the text in the browser's
 * history, and is too short for long texts.
 */
export const passToFullscreenEditor = (text: FullscreenText): void =>
  store.set(passedTextAtom, text);

/** Returns the text that was passed for a field. After a reload, there is none. */
export function getFullscreenEditorText(inputId?: string): FullscreenText | undefined {
  const passedText = store.get(passedTextAtom);
  return passedText && passedText.inputId === inputId ? passedText : undefined;
}
