import { useTextFact } from '../field/useTextFact';
import type { ChatBarModel } from './useChatBar';

const hasWords = (text: string) => text.trim() !== '';

export function useCanSend({ draft, isVoice }: Pick<ChatBarModel, 'draft' | 'isVoice'>): boolean {
  return useTextFact(draft, hasWords) && !isVoice;
}
