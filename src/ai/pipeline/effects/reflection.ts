import { sensorTrack } from '@/core/analytics';
import { getSessionGeneration } from '@/core/events';
import { commentMoment, likeMoment } from '@/core/state';
import { createId } from '@/platform/ids';
import type { ReplyAction } from '../../reply/replyAction';
import { notifyOfMoment } from './momentNotifications';

const trackMoment = (event: string, momentId: string, roleId: string): void =>
  sensorTrack.track(event, {
    content_info: { id: momentId, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
    page_info: { id: roleId, title: '', type: 'ROLE' },
  });

/** Has a role like and comment on moments. */
export function processReflection(reflection: readonly ReplyAction[], roleId: string): void {
  const session = getSessionGeneration();
  for (const { type, id, comment_content: content, reply_to } of reflection) {
    if (typeof id !== 'string' || !id) continue;
    if (type === 'wx_like') {
      trackMoment('receive_like_personal_update', id, roleId);
      likeMoment(session, id, roleId);
      notifyOfMoment({ type: 'like', momentId: id, userId: roleId });
    }
    if (type === 'wx_comment' && typeof content === 'string' && content) {
      const commentId = createId();
      const replyTo = typeof reply_to === 'string' ? reply_to : undefined;
      trackMoment('comment_personal_update', id, roleId);
      commentMoment(session, id, {
        id: commentId,
        userId: roleId,
        content,
        createdAt: Date.now(),
        replyTo,
      });
      notifyOfMoment({ type: 'comment', momentId: id, userId: roleId, content, commentId });
    }
  }
}
