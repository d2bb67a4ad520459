import { useValueFromDraft } from '../field/useValueFromDraft';
import type { ComposerState } from './useComposer';

const isNotBlank = (text: string) => text.trim() !== '';

/** Whether to show the send button. The draft may still be too long to send. */
export function useCanSend({ draftAtom, inputMode }: ComposerState): boolean {
  return useValueFromDraft(draftAtom, isNotBlank) && !inputMode.isVoice;
}
