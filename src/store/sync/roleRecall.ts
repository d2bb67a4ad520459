import { tryParse } from '@/core/app';
import {
  getMessageKindsWith,
  roleRecalledMessageActionSchema,
  type LocalMessage,
  type MessageRecalledByRole,
} from '@/model';

type OriginalMessageContent = MessageRecalledByRole['originalPayload'];

const MESSAGE_KINDS_ROLE_CAN_RECALL = getMessageKindsWith('isRecallableByRole');

/*
 * Messages that a role has recalled. On the device, a recall replaces the content of the message,
 * and contains the original content. The server keeps the original content and flags the message as
 * recalled.
 */

/**
 * If a role has recalled the message, returns an action that contains the original content.
 * Otherwise, returns null.
 */
export function parseRoleRecalledMessageAction(
  message: LocalMessage | null | undefined,
): MessageRecalledByRole | null {
  return message
    ? (parseRecalledMessageContent(message) ?? buildRecalledMessageFromServerFlag(message))
    : null;
}

function parseRecalledMessageContent({ content }: LocalMessage): MessageRecalledByRole | undefined {
  // This function runs for every message on the screen, so parse only messages that can contain a
  // recall.
  const mayBeRecall = content.includes('recalled_message');
  if (!mayBeRecall) return undefined;
  return roleRecalledMessageActionSchema.safeParse(tryParse(content)).data;
}

function buildRecalledMessageFromServerFlag(message: LocalMessage): MessageRecalledByRole | null {
  const isFlagged = message.role === 'assistant' && message.isRecalled;
  const payload = isFlagged ? readOriginalMessageContent(tryParse(message.content)) : null;
  if (!payload) return null;
  return {
    type: 'recalled_message',
    source: 'assistant_generated',
    originalType: payload.type,
    originalPayload: payload,
  };
}

/**
 * Returns the original content of a message that the server has flagged as recalled. Returns null
 * if roles cannot recall this type of message.
 */
function readOriginalMessageContent(content: unknown): OriginalMessageContent | null {
  const action = content as Partial<Record<'type' | 'id' | 'content', unknown>> | null;
  if (typeof action !== 'object' || !action) return null;
  if (!MESSAGE_KINDS_ROLE_CAN_RECALL.has(action.type as string)) return null;
  if (action.type === 'text') {
    return { type: 'text', content: typeof action.content === 'string' ? action.content : '' };
  }
  const isComplete = action.type !== 'sticker' || Boolean(action.id);
  return isComplete ? (content as OriginalMessageContent) : null;
}

/**
 * Returns the original content of a message that a role has recalled. Returns null for all other
 * messages. The app uploads the original content first, because the server can only recall messages
 * that it has.
 */
export const getRoleRecalledSyncPayload = (message: LocalMessage): OriginalMessageContent | null =>
  parseRoleRecalledMessageAction(message)?.originalPayload ?? null;

export const getRoleRecalledMessageIds = (messages: LocalMessage[]): Set<string> =>
  new Set(messages.filter(parseRoleRecalledMessageAction).map(({ id }) => id));
