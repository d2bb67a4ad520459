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
  /** The moment was deleted while the text was being checked. */
  | 'momentDeleted';

function trackComment({ id, userId }: MomentItem): void {
  const momentAuthor = getContacts().find((contact) => contact.id === userId);
  sensorTrack.click('comment_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
    page_info: { id: momentAuthor?.id ?? '', title: momentAuthor?.name ?? '' },
  });
}

/**
 * Adds the user's comment to the moment if moderation approves the text. `replyTo` is the id of the
 * comment that the new comment replies to. Rejects if moderation cannot check the text, or if the
 * user signs out.
 */
export async function postComment(
  moment: MomentItem,
  content: string,
  replyTo?: string,
): Promise<CommentOutcome> {
  const signal = getSessionSignal();
  const userId = getUserId();
  if (!userId) throw new Error('Nobody is signed in');
  trackComment(moment);
  const { isApproved } = await rejectIfAborted(signal, checkText(content, 'CHAT_INPUT'));
  if (!isApproved) return 'refused';
  if (!findMoment(moment.id)) return 'momentDeleted';

  const comment = { id: createId(), userId, content, createdAt: getServerTime(), replyTo };
  updateMoment(moment.id, ({ comments = [] }) => ({ comments: [...comments, comment] }));
  return 'posted';
}
