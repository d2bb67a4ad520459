import { useTranslation } from 'react-i18next';
import { getFailureReason, sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { createTaskLock, useAtomValue } from '@/core/state';
import type { CommunityPostDraft } from '@/model';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import type { CommunityTracking } from '../home';

/** Shared by all composers, because the user may reopen the draft while it is being published. */
const publishingLock = createTaskLock();

interface PublishPostOptions {
  tracking: CommunityTracking;
  /** Sends the post to the server. */
  onPublish: (draft: CommunityPostDraft) => Promise<void>;
  deleteDraftIfUnchanged: (draft: CommunityPostDraft) => void;
}

/**
 * Returns `publish`, which publishes a draft and then closes the screen. If that fails, `publish`
 * shows a toast and keeps the draft. While a post is being published, `publish` does nothing.
 */
export function usePublishPost({
  tracking,
  onPublish,
  deleteDraftIfUnchanged,
}: PublishPostOptions) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();

  async function publishAndClose(draft: CommunityPostDraft): Promise<void> {
    const { isStillCurrent } = startScreenTask();
    try {
      await onPublish(draft);
    } catch (error) {
      sensorTrack.track('create_post_failed', {
        ...tracking,
        content_info: { content: getFailureReason(error) },
      });
      showErrorToast(error, t('发布失败，请重试'));
      return;
    }
    deleteDraftIfUnchanged(draft);
    if (isStillCurrent()) goBackOrToTabs();
  }

  return {
    isPublishing: useAtomValue(publishingLock.isRunningAtom),
    publish: (draft: CommunityPostDraft) => publishingLock.run(() => publishAndClose(draft)),
  };
}
