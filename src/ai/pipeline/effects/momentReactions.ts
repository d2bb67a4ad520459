import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { getTrimmedStringOrEmpty } from '@/core/app';
import { getSessionSignal } from '@/core/events';
import { atomStore, commentMoment, likeMoment, momentsAtom } from '@/core/state';
import { createId } from '@/platform/ids';
import type { RoleAction } from '../../reply/replyAction';
import { addMomentNotification } from './momentNotifications';

const trackMomentReaction = (event: string, momentId: string, roleId: string): void =>
  sensorTrack.track(event, {
    content_info: { id: momentId, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
    page_info: { id: roleId, title: '', type: 'ROLE' },
  });

/**
 * Adds a role's likes and comments to the moments feed. Ignores reactions to unknown moments, since
 * models sometimes invent ids.
 */
export function processReflection(reflection: readonly RoleAction[], roleId: string): void {
  const session = getSessionSignal();
  for (const { type, id, comment_content, reply_to } of reflection) {
    const moment = atomStore.get(momentsAtom).find((one) => one.id === id);
    if (!moment) continue;
    const likeOrComment = { momentId: moment.id, userId: roleId };
    if (type === 'wx_like') {
      trackMomentReaction('receive_like_personal_update', moment.id, roleId);
      likeMoment(session, moment.id, roleId);
      addMomentNotification({ ...likeOrComment, type: 'like' });
    }
    const content = getTrimmedStringOrEmpty(comment_content);
    if (type === 'wx_comment' && content) {
      const commentId = createId();
      trackMomentReaction('comment_personal_update', moment.id, roleId);
      commentMoment(session, moment.id, {
        id: commentId,
        userId: roleId,
        content,
        createdAt: getServerTime(),
        // Models sometimes invent the id of a comment. If the id is unknown, add the new comment to
        // the moment itself.
        replyTo: moment.comments?.find((comment) => comment.id === reply_to)?.id,
      });
      addMomentNotification({ ...likeOrComment, type: 'comment', content, commentId });
    }
  }
}
