import { useTranslation } from 'react-i18next';
import { getFailureReason, sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { createId } from '@/platform/ids';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import { showContentGeneratingToast } from '../components';
import type { useCommunityPost } from '../data';
import { communityPostContent, type CommunityTracking } from '../home';

/**
 * What the user can do with a post and its comments. None of these functions rejects: each shows a
 * toast if it fails.
 */
export interface PostActions {
  toggleLike: () => Promise<void>;
  toggleFavorite: () => Promise<void>;
  generateComments: () => Promise<void>;
  /** Deletes the post, and then closes its screen. */
  deletePost: () => Promise<void>;
  deleteComment: (commentId: string) => Promise<void>;
  loadMoreComments: () => Promise<void>;
}

export function usePostActions(
  data: ReturnType<typeof useCommunityPost>,
  tracking: CommunityTracking,
): PostActions {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const content = data.post && communityPostContent(data.post);

  /**
   * Runs an action, and resolves to whether the action has succeeded. If it fails, shows a toast,
   * and calls `trackFailure` unless the balance is too low. After a sign-out, resolves to false
   * without a toast. Never rejects.
   */
  async function tryOrShowError(
    action: () => Promise<void>,
    errorText: string,
    trackFailure?: (error: unknown) => void,
  ): Promise<boolean> {
    const signal = getSessionSignal();
    try {
      await action();
      return !signal.aborted;
    } catch (error) {
      if (signal.aborted) return false;
      if (isInsufficientBalanceError(error)) {
        showInsufficientBalance();
        return false;
      }
      trackFailure?.(error);
      showErrorToast(error, errorText);
      return false;
    }
  }

  async function generateComments(): Promise<void> {
    if (data.isGeneratingComments) return;
    if (data.isCommunityGenerating) {
      showContentGeneratingToast();
      return;
    }
    sensorTrack.click('comment_generate_click', { ...tracking, content_info: content });
    await tryOrShowError(data.generateComments, t('生成失败，请稍后重试'), (error) =>
      sensorTrack.track('comment_generate_failed', {
        ...tracking,
        // Analytics requires a session id. Comments have no sessions, so send a new id.
        event_info: { ...tracking.event_info, session_id: createId() },
        content_info: { ...content, content: getFailureReason(error) },
      }),
    );
  }

  async function deletePost(): Promise<void> {
    sensorTrack.click('delete_post', { ...tracking, content_info: content });
    const { isStillCurrent } = startScreenTask();
    const isDeleted = await tryOrShowError(data.deletePost, t('删除失败，请稍后重试'));
    if (isDeleted && isStillCurrent()) goBackOrToTabs();
  }

  return {
    // These functions show their own toasts, so they do not need `tryOrShowError`.
    toggleLike: data.toggleLike,
    toggleFavorite: data.toggleFavorite,
    generateComments,
    deletePost,
    async deleteComment(commentId) {
      await tryOrShowError(() => data.deleteComment(commentId), t('删除失败，请稍后重试'));
    },
    async loadMoreComments() {
      await tryOrShowError(data.loadMoreComments, t('加载失败，请稍后重试'));
    },
  };
}
