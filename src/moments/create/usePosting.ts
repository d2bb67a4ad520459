import { useTranslation } from 'react-i18next';
import { checkBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import {
  createExclusiveTask,
  shouldScrollMomentsToTopAtom,
  store,
  useAtomValue,
} from '@/core/state';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTask, type ScreenTask } from '@/ui/kit';
import { isDraftEmpty, type MomentDraftContent } from './momentDraft';
import { postMoment } from './postMoment';

/**
 * Shared by all visits to the screen, so that the user cannot leave, return and post the draft a
 * second time.
 */
const postingTask = createExclusiveTask();

export const isPostingMomentAtom = postingTask.isRunningAtom;

/**
 * Posts the draft and closes the screen. If posting fails, shows the reason and keeps the draft.
 */
export function usePosting(content: MomentDraftContent) {
  const { t } = useTranslation();
  const begin = useScreenTask();
  const isPosting = useAtomValue(isPostingMomentAtom);

  const postAndClose = async ({ isStillCurrent }: ScreenTask) => {
    if (content.image) {
      // Posting an image costs Pirra, because the AI describes the image for the roles. If the
      // balance is too low, `checkBalance` shows a message.
      const canPay = await checkBalance();
      if (!canPay) return;
    }
    const outcome = await postMoment(content);
    if (outcome === 'textRefused') {
      const refusal = t('动态内容包含敏感词，请修改后重试');
      toast.error(refusal, { id: 'moment-content-sensitive' });
    } else if (outcome === 'imageRefused') {
      toast.error(t('图片包含敏感内容，请重新选择'), { id: 'moment-image-sensitive' });
    } else {
      toast.success(t('动态已发布！'), { duration: 2000 });
      store.set(shouldScrollMomentsToTopAtom, true);
      if (isStillCurrent()) goBackOrToTabs();
    }
  };

  const post = async () => {
    if (isDraftEmpty(content)) return;
    const signal = getSessionSignal();
    try {
      await postingTask.run(() => postAndClose(begin()));
    } catch (error) {
      if (signal.aborted) return;
      logger.error('发布失败:', error instanceof Error ? error.message : 'refused');
      showAlert(t('错误'), t('发布失败，请重试'));
    }
  };

  return { isPosting, post };
}
