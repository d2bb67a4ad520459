import { z } from 'zod';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getContacts, updateRole } from '@/core/state';
import type { Contact, FeatureUseFrequency } from '@/model';
import { truncateMemoryContent } from '@/roles/memories';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { RoleAction } from '../../reply/replyAction';
import { addRoleMemory } from './addRoleMemory';
import { addDraft } from './momentDrafts';
import { publishPost } from './publishPost';

/** The thoughts that the app uses. Ignores memories that the role considers unimportant. */
const thoughtSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('change_tap_suffix'), suffix: z.string().min(1) }),
  z.object({
    type: z.literal('create_memory'),
    memory_content: z.string(),
    // Some models write numbers as text.
    importance_score: z.coerce.number().min(AI_BEHAVIOR_CONFIG.SCORE_THRESHOLDS.MEMORY_WRITE),
  }),
  z.object({
    type: z.literal('wx_post_draft'),
    post_content: z.string().trim().min(1),
    share_worthy: z.number(),
  }),
]);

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
  for (const writtenThought of thoughts) {
    if (session.aborted || isRoleDeleted()) return;
    const { data: thought } = thoughtSchema.safeParse(writtenThought);
    switch (thought?.type) {
      case 'change_tap_suffix':
        updateRole(contact.id, { tapSuffix: thought.suffix });
        break;
      case 'create_memory':
        await addMemoryIfApproved(thought.memory_content, contact.id, session);
        break;
      case 'wx_post_draft': {
        const { post_content, share_worthy } = thought;
        // `addDraft` stores the draft. If this draft or an earlier one is good enough to publish
        // now, `addDraft` returns that draft.
        const draftToPublish = addDraft(contact.id, post_content, share_worthy, momentFrequency);
        if (draftToPublish) publishPost(draftToPublish.content, contact);
        break;
      }
      case undefined:
        break;
    }
  }
}

async function addMemoryIfApproved(
  writtenContent: string,
  roleId: string,
  session: AbortSignal,
): Promise<void> {
  const content = truncateMemoryContent(writtenContent);
  if (!content) return;
  const isApproved = await isApprovedByModeration(content);
  if (isApproved && !session.aborted) await addRoleMemory(content, roleId);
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
