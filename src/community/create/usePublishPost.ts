import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getFailureReason, sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import type { CommunityPostDraft } from '@/model';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import type { CommunityTracking } from '../home';
import { COMMUNITY_POST_MAX_LENGTH } from './PostField';

export const isDraftEmpty = ({ content, imageUri }: CommunityPostDraft): boolean =>
  !content.trim() && !imageUri;

interface PublishPostOptions {
  draft: CommunityPostDraft;
  tracking: CommunityTracking;
  /** Sends the post to the server. Omitted while no role is selected. */
  onPublish?: (draft: CommunityPostDraft) => Promise<void>;
  /** Called when the post has been published. */
  deleteDraft: () => void;
}

/**
 * Returns `publish`, which publishes the draft of a post and then closes the screen. If that fails,
 * `publish` shows a toast and keeps the draft.
 */
export function usePublishPost({ draft, tracking, onPublish, deleteDraft }: PublishPostOptions) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const [isPublishing, setIsPublishing] = useState(false);
  // Use a ref, because state updates only on the next render. With state, a quick second press
  // would publish the post twice.
  const isRunning = useRef(false);
  const isValid = !isDraftEmpty(draft) && draft.content.length <= COMMUNITY_POST_MAX_LENGTH;

  async function publish(): Promise<void> {
    if (!onPublish || !isValid || isRunning.current) return;
    const { isStillCurrent } = startScreenTask();
    isRunning.current = true;
    setIsPublishing(true);
    try {
      await onPublish(draft);
      deleteDraft();
      if (isStillCurrent()) goBackOrToTabs();
    } catch (error) {
      sensorTrack.track('create_post_failed', {
        ...tracking,
        content_info: { content: getFailureReason(error) },
      });
      showErrorToast(error, t('发布失败，请重试'));
    } finally {
      isRunning.current = false;
      setIsPublishing(false);
    }
  }
  return { isPublishing, canPublish: !!onPublish && isValid && !isPublishing, publish };
}
