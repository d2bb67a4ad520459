import type { RoleRecalledMessageAction } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store';
import type { ReplyAction } from '../reply/replyAction';
import { formatRecalledPreview } from './recallPreview';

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

/** What a role remembers of a message that it took back; its thoughts stay out of prompts. */
export const buildAssistantRoleRecalledSummaryForAI = (
  action: Pick<RoleRecalledMessageAction, 'originalPayload'>,
): string =>
  `(你撤回了刚刚发送的一条消息，对方在聊天中能看到撤回提示；你记得自己差点说出口的是：${formatRecalledPreview(action.originalPayload)})`;
