import type { MessageRetractedByRole } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store/sync';
import type { RoleAction } from './replyAction';

/**
 * Converts a "recalled_message" action to the stored format. If none of the role's thoughts about
 * the recall can be shown, returns an ordinary text message. Returns null if there is no text.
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
  } satisfies MessageRetractedByRole;
}
