import { useValueFromDraft } from '../field/useValueFromDraft';
import type { ComposerState } from './ComposerState';

const isNotBlank = (text: string) => text.trim() !== '';

/**
 * Whether the draft can be sent: it is not blank, and the composer is in text mode. The component
 * re-renders only when the result changes, not for each keystroke.
 */
export function useCanSend({
  draftAtom,
  voice,
}: Pick<ComposerState, 'draftAtom' | 'voice'>): boolean {
  return useValueFromDraft(draftAtom, isNotBlank) && !voice?.isActive;
}
