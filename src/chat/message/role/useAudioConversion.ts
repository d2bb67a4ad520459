import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasMoreThan } from '@/core/balance';
import { getSessionGeneration } from '@/core/events';
import { showVoiceTextAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { useMessageContext } from '../MessageContext';

/** Has the role speak what it wrote. The words stay in view below the voice. */
export function useAudioConversion(content: string): (() => Promise<void>) | undefined {
  const { t } = useTranslation();
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (!contact?.voice?.voiceId) {
      toast.error(t('请先选音色哦'), { id: 'select-voice-color' });
      router.navigate({ pathname: '/chat/voice', params: { id: contact?.id } });
      return;
    }
    const session = getSessionGeneration();
    if (!(await hasMoreThan()) || session !== getSessionGeneration()) return;
    void convertToAudio(message.id, { content });
    store.set(showVoiceTextAtom, (ids) => [...ids, message.id]);
  };
}
