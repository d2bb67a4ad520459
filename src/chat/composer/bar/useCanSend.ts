import { useValueFromDraft } from '../field/useValueFromDraft';
import type { ComposerState } from './ComposerState';

const isNotBlank = (text: string) => text.trim() !== '';

/**
 * Whether the button for sending is shown. The component re-renders only when the result changes,
 * not for each keystroke.
 */
export function useCanSend({ draft, isVoice }: Pick<ComposerState, 'draft' | 'isVoice'>): boolean {
  return useValueFromDraft(draft, isNotBlank) && !isVoice;
}
