import { useValueFromDraft } from '../field/useValueFromDraft';
import type { ComposerState } from './useComposer';

const isNotBlank = (text: string) => text.trim() !== '';

/**
 * Whether to show the button for sending: the draft is not blank, and the composer is in text mode.
 * The draft may still be too long to send. The component re-renders only when the result changes,
 * not for each keystroke.
 */
export function useCanSend({ draftAtom, inputMode }: ComposerState): boolean {
  return useValueFromDraft(draftAtom, isNotBlank) && !inputMode.isVoice;
}
