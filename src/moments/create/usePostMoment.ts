import { useTranslation } from 'react-i18next';
import { describeErrorForLog } from '@/core/api/failures';
import { ensureMinBalanceOrShowTopUp } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { atomStore, shouldScrollMomentsToTopAtom, useAtomValue } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import {
  isDraftEmpty,
  isPostingMomentAtom,
  postMomentLock,
  type MomentDraftContent,
} from '../store/momentDraft';
import { postMoment, type PostOutcome } from './postMoment';

/**
 * Posts the draft, unless the user cannot pay for its image. An image costs Pirra (the in-app
 * currency), because the AI describes it for the roles.
 */
async function postMomentIfAffordable(
  content: MomentDraftContent,
): Promise<PostOutcome | 'cannotPay'> {
  if (content.image) {
    const canPay = await ensureMinBalanceOrShowTopUp();
    if (!canPay) return 'cannotPay';
  }
  return postMoment(content);
}

/**
 * Returns `post`, which posts the draft of a moment and closes the screen. If posting fails, `post`
 * shows the reason and keeps the draft.
 */
export function usePostMoment(content: MomentDraftContent) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const isPosting = useAtomValue(isPostingMomentAtom);

  const postAndClose = async () => {
    const { isStillCurrent } = startScreenTask();
    const outcome = await postMomentIfAffordable(content);
    switch (outcome) {
      case 'cannotPay':
        // `ensureMinBalanceOrShowTopUp` has already shown a message.
        break;
      case 'textRefused':
        toast.error(t('动态内容包含敏感词，请修改后重试'), { id: 'moment-content-sensitive' });
        break;
      case 'imageRefused':
        toast.error(t('图片包含敏感内容，请重新选择'), { id: 'moment-image-sensitive' });
        break;
      case 'posted':
        toast.success(t('动态已发布！'), { duration: 2000 });
        atomStore.set(shouldScrollMomentsToTopAtom, true);
        if (isStillCurrent()) goBackOrToTabs();
        break;
    }
  };

  const post = async () => {
    if (isDraftEmpty(content)) return;
    const signal = getSessionSignal();
    try {
      await postMomentLock.run(postAndClose);
    } catch (error) {
      if (signal.aborted) return;
      logger.error('发布失败:', describeErrorForLog(error));
      showAlert(t('错误'), t('发布失败，请重试'));
    }
  };

  return { isPosting, post };
}
