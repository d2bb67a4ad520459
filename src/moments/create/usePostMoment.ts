import { useState } from 'react';
import { describeErrorForLog } from '@/core/api/failures';
import { hasBalanceOrShowToast } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { useAtomValue } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import {
  isDraftEmpty,
  isPostingMomentAtom,
  postMomentLock,
  type MomentDraftContent,
} from '../store/momentDraft';
import { postMoment } from './postMoment';

/** Posts a draft, and shows the result. Resolves to whether the draft was posted. Never rejects. */
async function postAndShowResult(draft: MomentDraftContent): Promise<boolean> {
  const signal = getSessionSignal();
  try {
    // An image costs Pirra (the in-app currency), because the AI describes it for the roles.
    const canPay = draft.image ? await hasBalanceOrShowToast() : true;
    if (!canPay) return false;

    const outcome = await postMoment(draft);
    switch (outcome) {
      case 'textRefused':
        toast.error(i18n.t('动态内容包含敏感词，请修改后重试'), { id: 'moment-content-sensitive' });
        return false;
      case 'imageRefused':
        toast.error(i18n.t('图片包含敏感内容，请重新选择'), { id: 'moment-image-sensitive' });
        return false;
      case 'posted':
        // After a sign-out, show no toast, because it would appear on the sign-in screen.
        if (!signal.aborted) toast.success(i18n.t('动态已发布！'), { duration: 2000 });
        return true;
    }
  } catch (error) {
    if (signal.aborted) return false;
    logger.error('发布失败:', describeErrorForLog(error));
    showAlert(i18n.t('错误'), i18n.t('发布失败，请重试'));
    return false;
  }
}

/**
 * Returns `post`, which posts the draft of a moment and closes the screen. If posting fails,
 * `post` shows the reason and keeps the draft. While a draft is being posted, `post` does nothing.
 */
export function usePostMoment(draft: MomentDraftContent) {
  const startScreenTask = useScreenTaskStarter();
  const isPosting = useAtomValue(isPostingMomentAtom);
  const [sentDraft, setSentDraft] = useState<MomentDraftContent>();

  const postAndClose = async () => {
    const { isStillCurrent } = startScreenTask();
    setSentDraft(draft);
    const isPosted = await postAndShowResult(draft);
    if (isPosted && isStillCurrent()) goBackOrToTabs();
    else setSentDraft(undefined);
  };

  return {
    isPosting,
    canPost: !isPosting && !isDraftEmpty(draft),
    /**
     * The draft to show. Posting deletes the saved draft, so the screen shows the posted draft
     * until it has closed.
     */
    shownDraft: sentDraft ?? draft,
    async post(): Promise<void> {
      if (!isDraftEmpty(draft)) await postMomentLock.run(postAndClose);
    },
  };
}
