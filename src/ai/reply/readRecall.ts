import type { MessageRecalledByRole } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store/sync';
import type { RoleAction } from './replyAction';

/**
 * Converts a message that the role recalls to its storage format. Returns an ordinary text message
 * if the role's thoughts are missing or unusable.
 */
export function preprocessRoleRecalledMessageFromAi(action: RoleAction): RoleAction | null {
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
  } satisfies MessageRecalledByRole;
}
