import { useTranslation } from 'react-i18next';
import { getFailureReason, sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { createId } from '@/platform/ids';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import { showGeneratingToast } from '../components';
import type { useCommunityPost } from '../data';
import { communityPostContent, type CommunityTracking } from '../home';

export type PostActions = ReturnType<typeof usePostActions>;

/**
 * Returns what the user can do with a post and its comments. None of these functions rejects: each
 * shows a toast if it fails.
 */
export function usePostActions(
  data: ReturnType<typeof useCommunityPost>,
  tracking: CommunityTracking,
) {
  const { t } = useTranslation();
  const begin = useScreenTaskStarter();
  const content = data.post && communityPostContent(data.post);

  /**
   * Runs an action. If it fails, calls `onError` and shows a toast. Never rejects. Resolves to
   * whether the action has succeeded. After a sign-out, resolves to false without a toast.
   */
  async function tryOrShowError(
    action: () => Promise<void>,
    errorMessage: string,
    onError?: (error: unknown) => void,
  ): Promise<boolean> {
    const signal = getSessionSignal();
    try {
      await action();
      return !signal.aborted;
    } catch (error) {
      // If the balance is too low, the action itself has already shown a message.
      if (signal.aborted || isInsufficientBalanceError(error)) return false;
      onError?.(error);
      showErrorToast(error, errorMessage);
      return false;
    }
  }

  async function generateComments(): Promise<void> {
    if (data.isGeneratingComments) return;
    if (data.isCommunityGenerating) {
      showGeneratingToast();
      return;
    }
    sensorTrack.click('comment_generate_click', { ...tracking, content_info: content });
    await tryOrShowError(data.generateComments, t('生成失败，请稍后重试'), (error) =>
      sensorTrack.track('comment_generate_failed', {
        ...tracking,
        event_info: { ...tracking.event_info, session_id: createId() },
        content_info: { ...content, content: getFailureReason(error) },
      }),
    );
  }

  async function deletePost(): Promise<void> {
    sensorTrack.click('delete_post', { ...tracking, content_info: content });
    const { isStillCurrent } = begin();
    const isDeleted = await tryOrShowError(data.deletePost, t('删除失败，请稍后重试'));
    if (isDeleted && isStillCurrent()) goBackOrToTabs();
  }

  return {
    // These functions show their own toasts, so they do not need `tryOrShowError`.
    toggleLike: data.toggleLike,
    toggleFavorite: data.toggleFavorite,
    generateComments,
    deletePost,
    deleteComment: (id: string) =>
      tryOrShowError(() => data.deleteComment(id), t('删除失败，请稍后重试')),
    loadMoreComments: () => tryOrShowError(data.loadMoreComments, t('加载失败，请稍后重试')),
  };
}
