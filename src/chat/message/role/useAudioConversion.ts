import { router } from 'expo-router';
import { hasMoreThan } from '@/core/balance';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { showVoiceTextAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { useMessageContext } from '../MessageContext';

/** Has the role speak what it wrote. The words stay in view below the voice. */
export function useAudioConversion(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (!contact?.voice?.voiceId) {
      toast.error(i18n.t('请先选音色哦'), { id: 'select-voice-color' });
      router.navigate({ pathname: '/chat/voice', params: { id: contact?.id } });
      return;
    }
    const { isOutlived } = startSessionWork();
    if (!(await hasMoreThan()) || isOutlived()) return;
    void convertToAudio(message.id, { content });
    store.set(showVoiceTextAtom, (ids) => [...ids, message.id]);
  };
}
