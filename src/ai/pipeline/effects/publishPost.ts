import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { addMoment } from '@/core/state';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { addMomentNotification } from './momentNotifications';

/** Adds a post of the role to the moments feed. */
export function publishPost(content: string, role: Contact): void {
  const id = createId();
  const createdAt = getServerTime();
  sensorTrack.track('receive_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE', time: String(createdAt) },
    page_info: { id: role.id, title: role.name, type: 'ROLE' },
  });
  addMoment(getSessionSignal(), {
    id,
    userId: role.id,
    content,
    createdAt,
    likes: [],
    comments: [],
    visibility: 'public',
  });
  addMomentNotification({ type: 'new_moment', momentId: id, userId: role.id, content });
}
