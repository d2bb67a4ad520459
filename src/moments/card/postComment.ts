import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { createId } from '@/platform/ids';
import { findMoment, updateMoment } from '../store';

type CommentOutcome =
  | 'posted'
  /** Moderation has rejected the text. */
  | 'refused'
  /** While the text was being checked, the post was deleted or the user was signed out. */
  | 'cannotComment';

/**
 * Adds a comment to the moment if moderation approves the text. `replyTo` is the id of the comment
 * that the new comment replies to. Rejects if moderation cannot check the text.
 */
export async function postComment(
  { id: momentId, userId: authorId }: MomentItem,
  content: string,
  replyTo?: string,
): Promise<CommentOutcome> {
  const signal = getSessionSignal();
  const author = getContacts().find(({ id }) => id === authorId);
  sensorTrack.click('comment_personal_update', {
    content_info: { id: momentId, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
    page_info: { id: author?.id ?? '', title: author?.name ?? '' },
  });
  const { isApproved } = await rejectIfAborted(signal, checkText(content, 'CHAT_INPUT'));
  if (!isApproved) return 'refused';

  const userId = getUserId();
  if (!userId || !findMoment(momentId)) return 'cannotComment';
  const comment = { id: createId(), userId, content, createdAt: getServerTime(), replyTo };
  updateMoment(momentId, ({ comments = [] }) => ({ comments: [...comments, comment] }));
  return 'posted';
}
