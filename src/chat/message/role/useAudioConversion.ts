import { checkBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { showVoiceTextAtom, store } from '@/core/state';
import { useMessageContext } from '../MessageContext';
import { leadToVoice } from '../voice/leadToVoice';

/** Has the role speak what it wrote. The words stay in view below the voice. */
export function useAudioConversion(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (leadToVoice(contact)) return;
    const signal = getSessionSignal();
    if (!(await checkBalance()) || signal.aborted) return;
    void convertToAudio(message.id, { content });
    store.set(showVoiceTextAtom, (ids) => [...ids, message.id]);
  };
}
