import { useTranslation } from 'react-i18next';
import { describeFailure, sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { createId } from '@/platform/ids';
import { goBackOrToTabs, useScreenWork } from '@/ui/kit';
import type { CommunityPost } from '../api';
import { tellGenerating } from '../chrome';
import type { useCommunityPost } from '../data';
import { communityPostContent, type CommunityTracking } from '../home';

/** What the user does with a post and its comments, and what is said when it fails. */
export function usePostChanges(
  data: ReturnType<typeof useCommunityPost>,
  post: CommunityPost,
  tracking: CommunityTracking,
) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const content = communityPostContent(post);

  /** Whether it succeeded. Who has signed out meanwhile reads nothing of it. */
  async function attempt(change: () => Promise<void>, words: string): Promise<boolean> {
    const signal = getSessionSignal();
    try {
      await change();
      return !signal.aborted;
    } catch (failure) {
      if (!signal.aborted) tellOnce(failure, words);
      return false;
    }
  }

  async function generateComments(): Promise<void> {
    if (data.isGeneratingComments) return;
    if (data.isCommunityGenerating) {
      tellGenerating();
      return;
    }
    const sessionId = createId();
    const signal = getSessionSignal();
    sensorTrack.click('comment_generate_click', { ...tracking, content_info: content });
    try {
      await data.generateComments();
    } catch (failure) {
      if (isInsufficientBalanceError(failure) || signal.aborted) return;
      sensorTrack.track('comment_generate_failed', {
        ...tracking,
        event_info: { ...tracking.event_info, session_id: sessionId },
        content_info: { ...content, content: describeFailure(failure) },
      });
      tellOnce(failure, t('生成失败，请稍后重试'));
    }
  }

  async function deletePost(): Promise<void> {
    sensorTrack.click('delete_post', { ...tracking, content_info: content });
    const { isHere } = begin();
    const isDeleted = await attempt(data.deletePost, t('删除失败，请稍后重试'));
    if (isDeleted && isHere()) goBackOrToTabs();
  }

  return {
    generateComments,
    deletePost,
    deleteComment: (id: string) => attempt(() => data.deleteComment(id), t('删除失败，请稍后重试')),
    loadMoreComments: () => attempt(data.loadMoreComments, t('加载失败，请稍后重试')),
  };
}
