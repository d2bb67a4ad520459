import { sensorTrack } from '@/core/analytics';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getStringOrEmpty } from '@/core/app';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { addMoment, getContacts, updateRole } from '@/core/state';
import type { Contact, FeatureUseFrequency } from '@/model';
import { createId } from '@/platform/ids';
import { truncateMemoryContent } from '@/roles/memories';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { RoleAction } from '../../reply/replyAction';
import { addDraft } from './momentDrafts';
import { addMomentNotification } from './momentNotifications';
import { addRoleMemory } from './addRoleMemory';

const { MEMORY_WRITE } = AI_BEHAVIOR_CONFIG.SCORE_THRESHOLDS;

/**
 * Applies the role's "thoughts": actions that the model writes in addition to a reply, such as a
 * new memory or a draft of a post.
 */
export async function processThoughts(
  thoughts: readonly RoleAction[],
  contact: Contact,
  momentFrequency: FeatureUseFrequency = 'sometimes',
): Promise<void> {
  const session = getSessionSignal();
  const isRoleDeleted = () => !getContacts().some(({ id }) => id === contact.id);
  for (const thought of thoughts) {
    if (session.aborted || isRoleDeleted()) return;
    await saveRoleThought(thought, contact, momentFrequency, session);
  }
}

async function saveRoleThought(
  thought: RoleAction,
  contact: Contact,
  momentFrequency: FeatureUseFrequency,
  session: AbortSignal,
): Promise<void> {
  switch (thought.type) {
    case 'change_tap_suffix': {
      const tapSuffix = getStringOrEmpty(thought.suffix);
      if (tapSuffix) updateRole(contact.id, { tapSuffix });
      return;
    }
    case 'create_memory': {
      const isImportant = Number(thought.importance_score) >= MEMORY_WRITE;
      const content = truncateMemoryContent(getStringOrEmpty(thought.memory_content));
      if (isImportant && content) await addMemoryIfApproved(content, contact.id, session);
      return;
    }
    case 'wx_post_draft': {
      const content = getStringOrEmpty(thought.post_content).trim();
      if (!content || typeof thought.share_worthy !== 'number') return;
      // `addDraft` stores the draft. If this draft or an earlier one is good enough to publish now,
      // `addDraft` returns that draft.
      const draftToPublish = addDraft(contact.id, content, thought.share_worthy, momentFrequency);
      if (draftToPublish) publishPost(draftToPublish.content, contact, session);
    }
  }
}

async function addMemoryIfApproved(
  content: string,
  roleId: string,
  session: AbortSignal,
): Promise<void> {
  const isApproved = await isApprovedByModeration(content);
  if (!isApproved || session.aborted) return;
  // Read the role only now. The role's `cid`, which is needed to store the memory on the server, may
  // have been added in the meantime.
  const role = getContacts().find(({ id }) => id === roleId);
  if (role) await addRoleMemory(content, role);
}

/**
 * Resolves to false if the request fails, because the server must not store unchecked memories.
 * Texts that a role writes only for the user, such as posts, need no check.
 */
async function isApprovedByModeration(content: string): Promise<boolean> {
  try {
    const { isApproved } = await checkText(content, 'PERSONA_INPUT', WITHOUT_ERROR_TOASTS);
    return isApproved;
  } catch {
    return false;
  }
}

/** Adds a post of the role to the moments feed. */
function publishPost(content: string, role: Contact, session: AbortSignal): void {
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
  addMomentNotification({ type: 'new_moment', momentId: id, userId: role.id, content });
}
