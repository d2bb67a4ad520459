import type { RoleRecalledMessageAction } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store/sync';
import type { ReplyAction } from './replyAction';

/**
 * A model writes what it nearly said and what it thinks of it. This gives the message that is
 * stored, a plain text when the thoughts are unusable, or null when there was nothing to say.
 */
export function preprocessRoleRecalledMessageFromAi(action: ReplyAction): ReplyAction | null {
  if (action.type !== 'recalled_message') return action;
  const content = typeof action.content === 'string' ? action.content.trim() : '';
  if (!content) return null;
  const innerThoughts = sanitizeRoleRecallInnerThoughts(action.thoughts);
  const text = { type: 'text' as const, content };
  if (!innerThoughts) return text;
  return {
    type: 'recalled_message',
    source: 'assistant_generated',
    originalType: 'text',
    originalPayload: text,
    innerThoughts,
  } satisfies RoleRecalledMessageAction;
}
