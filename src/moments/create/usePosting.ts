import { useTranslation } from 'react-i18next';
import { hasMoreThan } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { oneAtATime, shouldScrollMomentsToTopAtom, store, useAtomValue } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenWork, type ScreenWork } from '@/ui/kit';
import { isEmpty, type MomentContent } from './momentDraft';
import { postMoment } from './postMoment';

/** Whoever leaves and comes back must not post the same draft again. */
const posting = oneAtATime();

export const isPostingAtom = posting.isRunningAtom;

/** Posts what stands on the screen, once. */
export function usePosting(content: MomentContent) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const isPosting = useAtomValue(isPostingAtom);

  const tryToPost = async ({ isHere }: ScreenWork) => {
    if (content.image && !(await hasMoreThan())) return;
    const outcome = await postMoment(content);
    if (outcome === 'text refused') {
      const refusal = t('动态内容包含敏感词，请修改后重试');
      toast.error(refusal, { id: 'moment-content-sensitive' });
    } else if (outcome === 'picture refused') {
      toast.error(t('图片包含敏感内容，请重新选择'), { id: 'moment-image-sensitive' });
    } else {
      toast.success(t('动态已发布！'), { duration: 2000 });
      store.set(shouldScrollMomentsToTopAtom, true);
      if (isHere()) goBackOrToTabs();
    }
  };

  const post = async () => {
    if (isEmpty(content)) return;
    const signal = getSessionSignal();
    try {
      await posting.run(() => tryToPost(begin()));
    } catch (error) {
      if (signal.aborted) return;
      logger.error('发布失败:', error instanceof Error ? error.message : 'refused');
      showAlert(t('错误'), t('发布失败，请重试'));
    }
  };

  return { isPosting, post };
}
