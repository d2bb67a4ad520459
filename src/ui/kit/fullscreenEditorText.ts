import { atomStore, createAtomResetOnSignOut } from '@/core/state';
import type { FullscreenFieldId } from './fullscreenFieldId';

interface FullscreenEditorText {
  inputId: FullscreenFieldId;
  text: string;
  /**
   * Called when the user saves the text in the editor. The form may have re-rendered by then, so
   * the function must read the form's current state.
   */
  onSave: (text: string) => void;
}

/**
 * The text that was last passed to the full-screen editor. Replaced when another field opens the
 * editor, and cleared at sign-out.
 */
const fullscreenEditorTextAtom = createAtomResetOnSignOut<FullscreenEditorText | null>(null);

/**
 * Passes a text to the full-screen editor. Do not use URL parameters for this, because they stay in
 * the browser's history and cannot hold long texts.
 */
export const passToFullscreenEditor = (text: FullscreenEditorText): void =>
  atomStore.set(fullscreenEditorTextAtom, text);

/**
 * Returns the text that a form field has passed to the full-screen editor. Undefined after a page
 * reload.
 */
export function getFullscreenEditorText(inputId?: string): FullscreenEditorText | undefined {
  const passedText = atomStore.get(fullscreenEditorTextAtom);
  return passedText && passedText.inputId === inputId ? passedText : undefined;
}
