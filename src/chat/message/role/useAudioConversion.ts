import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { queryClient, queryKeys } from '@/core/query';
import type { AssetsDetail } from '@/core/balance';
import { showVoiceTextAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { useMessageContext } from '../MessageContext';

/** One that is not known yet refuses nothing. */
function isBalanceSpent(): boolean {
  const assets = queryClient.getQueryData<AssetsDetail>([queryKeys.assets]);
  return assets?.asset.balance !== undefined && assets.asset.balance <= 0;
}

/** Has the role speak what it wrote. The words stay in view below the voice. */
export function useAudioConversion(content: string): (() => void) | undefined {
  const { t } = useTranslation();
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return () => {
    if (!contact?.voice?.voiceId) {
      toast.error(t('请先选音色哦'), { id: 'select-voice-color' });
      router.navigate({ pathname: '/chat/voice', params: { id: contact?.id } });
      return;
    }
    if (isBalanceSpent()) {
      toast.error(t('Pirra余额不足'), { id: 'no-pirra-balance' });
      return;
    }
    void convertToAudio(message.id, { content });
    store.set(showVoiceTextAtom, (ids) => [...ids, message.id]);
  };
}
