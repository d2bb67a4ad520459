import { getMessageKindsWith, parseMessageContent, type LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from '../roleRecall';

/*
 * Recalled messages of the server. The server keeps the content of a recalled message and sets a
 * flag. The device replaces the content by a recall, which contains the original content.
 */

const MESSAGE_KINDS_USER_CAN_RECALL = getMessageKindsWith('isRecallableByUser');

/**
 * If the message was recalled, wraps its content in an object that marks the message as recalled.
 */
export function replaceContentIfRecalled(message: LocalMessage): LocalMessage {
  if (!message.isRecalled) return message;
  const recall =
    message.role === 'user'
      ? buildRecalledUserMessageContent(message)
      : parseRoleRecalledMessageAction(message);
  return recall ? { ...message, content: JSON.stringify(recall) } : message;
}

function buildRecalledUserMessageContent({ content, createdAt }: LocalMessage): object | null {
  const originalPayload = parseMessageContent(content);
  if (!MESSAGE_KINDS_USER_CAN_RECALL.has(originalPayload.type)) return null;
  return {
    type: 'recalled_message',
    source: 'user_manual',
    originalType: originalPayload.type,
    originalPayload,
    // The server does not store whether the role had read the message.
    recallState: 'seen',
    recalledAt: createdAt,
  };
}

/** Combines a message from the server with the local data of its stored copy. */
export function mergeWithStoredMessage(message: LocalMessage, stored: LocalMessage): LocalMessage {
  const { showVoiceGuide, version, error } = stored;
  const merged = replaceContentIfRecalled({ ...message, showVoiceGuide, version, error });
  // If the server has not recalled the message yet, keep the recall only if a role has made it. The
  // app retries recalls by roles, but not recalls by the user.
  const isConfirmed = message.role === 'assistant' || isRecalledMessage(merged);
  return isRecalledMessage(stored) && isConfirmed ? { ...merged, content: stored.content } : merged;
}

const isRecalledMessage = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'recalled_message';
