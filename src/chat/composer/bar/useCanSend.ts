import { useValueFromDraft } from '../field/useValueFromDraft';
import type { ComposerState } from './ComposerState';

const isNotBlank = (text: string) => text.trim() !== '';

/**
 * Whether to show the button for sending: the draft is not blank, and the composer is in text mode.
 * The draft may still be too long to send. The component re-renders only when the result changes,
 * not for each keystroke.
 */
export function useCanSend({
  draftAtom,
  voice,
}: Pick<ComposerState, 'draftAtom' | 'voice'>): boolean {
  return useValueFromDraft(draftAtom, isNotBlank) && !voice?.isActive;
}
