import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { toText } from '@/core/app';
import { getSessionSignal } from '@/core/events';
import { addMoment, changeRole, getContacts } from '@/core/state';
import type { Contact, Frequency } from '@/model';
import { createId } from '@/platform/ids';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { ReplyAction } from '../../reply/replyAction';
import { addDraft } from './momentDrafts';
import { notifyOfMoment } from './momentNotifications';
import { rememberThought } from './rememberThought';

const { MEMORY_WRITE } = AI_BEHAVIOR_CONFIG.SCORE_THRESHOLDS;

function publishMoment(session: AbortSignal, role: Contact, content: string): void {
  const id = createId();
  const createdAt = getServerTime();
  sensorTrack.track('receive_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE', time: String(createdAt) },
    page_info: { id: role.id, title: role.name, type: 'ROLE' },
  });
  addMoment(session, {
    id,
    userId: role.id,
    content,
    createdAt,
    likes: [],
    comments: [],
    visibility: 'public',
  });
  notifyOfMoment({ type: 'new_moment', momentId: id, userId: role.id, content });
}

/** Carries out what a role thought, one thought after the other. */
export async function processThoughts(
  thoughts: readonly ReplyAction[],
  contact: Contact,
  momentFrequency: Frequency = 'sometimes',
): Promise<void> {
  const session = getSessionSignal();
  // The role may be deleted while one of its memories is stored.
  const isThere = () => getContacts().some(({ id }) => id === contact.id);
  for (const thought of thoughts) {
    if (session.aborted || !isThere()) return;
    if (thought.type === 'change_tap_suffix' && toText(thought.suffix)) {
      changeRole(contact.id, { tapSuffix: toText(thought.suffix) });
    }
    if (thought.type === 'create_memory' && Number(thought.importance_score) >= MEMORY_WRITE) {
      await rememberThought(toText(thought.memory_content), contact);
    }
    if (thought.type === 'wx_post_draft' && typeof thought.share_worthy === 'number') {
      const content = toText(thought.post_content).trim();
      const draft = content && addDraft(contact.id, content, thought.share_worthy, momentFrequency);
      if (draft) publishMoment(session, contact, draft.content);
    }
  }
}
