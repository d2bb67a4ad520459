import { useTranslation } from 'react-i18next';
import { getFailureMessage } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { hasBalanceOrShowToast, useAssets } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { getSummary, type SummaryResult } from '../summary';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';

/**
 * Returns the function `run`, which generates a paid summary of a chat. `run` never rejects, and
 * ignores further calls during the generation. Ask users who leave the screen while `isRunning` is
 * true, because the summary would be lost.
 */
export function useSummaryGeneration(chatId: string, onSummary: (result: SummaryResult) => void) {
  const { t } = useTranslation();
  const config = useAtomValue(configAtom);
  const { refetch: refetchAssets } = useAssets();
  const { isBusy, run } = useExclusiveTask();
  const isStillMounted = useIsMounted();

  const generate = async (prompt: string): Promise<void> => {
    const signal = getSessionSignal();
    if (!prompt.trim()) {
      toast.error(t('总结提示词为空，不可总结'));
      return;
    }
    try {
      const hasBalance = await hasBalanceOrShowToast();
      // If the user has left the screen, the summary cannot be saved, so do not pay for it.
      if (!hasBalance || !isStillMounted()) return;
      const result = await getSummary(chatId, prompt, config);
      if (signal.aborted) return;
      void refetchAssets();
      if (!isStillMounted()) return;
      onSummary(result);
      sensorTrack.click('summary_regenerate_click');
      toast.success(t('总结成功'));
    } catch (error) {
      if (isStillMounted() && !signal.aborted) {
        toast.error(getFailureMessage(error, 'AI 回复出错'));
      }
    }
  };
  return { isRunning: isBusy, run: (prompt: string) => run(() => generate(prompt)) };
}
