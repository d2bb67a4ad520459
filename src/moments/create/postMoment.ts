import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { atomStore, shouldScrollMomentsToTopAtom } from '@/core/state';
import type { ImageCheckResult } from '@/core/uploads';
import { MomentImageUnderstandStatus, type MomentItem } from '@/model';
import { createId } from '@/platform/ids';
import {
  addMoment,
  backUpLatestMoment,
  deleteMomentImageIfUnused,
  processImageUnderstanding,
} from '../store';
import { clearPostedDraft, type MomentDraftContent } from '../store/momentDraft';
import { checkMomentImage } from './checkMomentImage';

/** "textRefused" and "imageRefused" mean that the moderation has rejected the text or the image. */
type PostOutcome = 'posted' | 'textRefused' | 'imageRefused';

const getAnalyticsProperties = ({ image }: MomentDraftContent) => ({
  event_info: { current_page_name: 'PERSONAL_UPDATE' },
  page_info: { type: image ? '1' : '0' },
});

type DraftModerationResult =
  { outcome: 'approved'; image?: ImageCheckResult } | { outcome: 'textRefused' | 'imageRefused' };

/**
 * Sends the text and then the image of a draft to moderation, and reports a refusal to analytics.
 * Rejects if a check cannot be completed, or if the user has signed out.
 */
async function moderateDraft(
  draft: MomentDraftContent,
  signal: AbortSignal,
): Promise<DraftModerationResult> {
  const trackRefusal = (reason: string) =>
    sensorTrack.click('create_personal_update_failed', {
      content_info: { content: reason },
      ...getAnalyticsProperties(draft),
    });

  const { isApproved } = await rejectIfAborted(signal, checkText(draft.text.trim(), 'CHAT_INPUT'));
  if (!isApproved) {
    trackRefusal('动态内容包含敏感词');
    return { outcome: 'textRefused' };
  }
  if (!draft.image) return { outcome: 'approved' };
  const image = await rejectIfAborted(signal, checkMomentImage(draft.image));
  if (!image.success) {
    trackRefusal('动态图片包含敏感内容');
    return { outcome: 'imageRefused' };
  }
  return { outcome: 'approved', image };
}

function createMoment(id: string, content: string, image?: ImageCheckResult): MomentItem {
  const userId = getUserId();
  if (!userId) throw new Error('Nobody is signed in');
  const moment: MomentItem = {
    id,
    userId,
    createdAt: getServerTime(),
    content,
    likes: [],
    comments: [],
    visibility: 'public',
    selectedFriends: [],
  };
  if (image) {
    moment.image = image.imageUrl;
    moment.imageUnderstandStatus = MomentImageUnderstandStatus.PENDING;
  }
  return moment;
}

/**
 * Adds a moment to the feed and deletes its draft. Keep the order of the steps, because a crash in
 * between could otherwise lose the text or the image.
 */
async function addMomentAndDeleteDraft(
  moment: MomentItem,
  draft: MomentDraftContent,
  image?: ImageCheckResult,
) {
  addMoment(moment);
  atomStore.set(shouldScrollMomentsToTopAtom, true);
  clearPostedDraft(draft);
  if (image) {
    processImageUnderstanding(moment.id, image.file).catch(() =>
      logger.warning('图片理解处理失败:', moment.id),
    );
  }
  // Browsers write the feed to the disk only after some seconds, and a crash before that would lose
  // the moment. If the backup fails, for example because the disk is full, this does not reject.
  await backUpLatestMoment(moment);
  deleteMomentImageIfUnused(draft.image);
}

/**
 * Checks the text and the image of a draft, and posts them as a moment. Rejects if a check cannot
 * be completed, or if the user signs out before that. The draft is then not posted.
 */
export async function postMoment(draft: MomentDraftContent): Promise<PostOutcome> {
  const signal = getSessionSignal();
  const id = createId();
  const check = await moderateDraft(draft, signal);
  if (check.outcome !== 'approved') return check.outcome;

  const moment = createMoment(id, draft.text.trim(), check.image);
  await addMomentAndDeleteDraft(moment, draft, check.image);
  if (!signal.aborted) {
    sensorTrack.click('create_personal_update', {
      content_info: { id, type: 'PERSONAL_UPDATE' },
      ...getAnalyticsProperties(draft),
    });
  }
  return 'posted';
}
