import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { findMoment, updateMoment } from '../store';

export function toggleLike({ id, userId: authorId }: MomentItem): void {
  const userId = getUserId();
  const moment = findMoment(id);
  if (!userId || !moment) return;
  if (!moment.likes.includes(userId)) {
    const author = getContacts().find((contact) => contact.id === authorId);
    const authorInfo = { id: authorId, title: author?.name || i18n.t('TA'), type: 'ROLE' };
    sensorTrack.click('like_personal_update', {
      content_info: { id, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
      page_info: authorId === userId ? undefined : authorInfo,
    });
  }
  updateMoment(id, ({ likes }) => ({
    likes: likes.includes(userId) ? likes.filter((liker) => liker !== userId) : [...likes, userId],
  }));
}
