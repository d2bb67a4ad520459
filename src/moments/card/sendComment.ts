import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { createId } from '@/platform/ids';
import { changeMoment, findMoment } from '../store';

type CommentOutcome = 'posted' | 'refused' | 'moment gone';

/** Has the words checked and puts them under the moment. Rejects when they cannot be checked. */
export async function sendComment(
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
  if (!userId || !findMoment(momentId)) return 'moment gone';
  const comment = { id: createId(), userId, content, createdAt: getServerTime(), replyTo };
  changeMoment(momentId, ({ comments = [] }) => ({ comments: [...comments, comment] }));
  return 'posted';
}
