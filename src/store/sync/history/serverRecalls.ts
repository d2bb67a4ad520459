import { getMessageKindsWith, parseMessageContent, type LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from '../roleRecall';

/*
 * Recalled messages of the server. The server keeps the content of a recalled message and sets a
 * flag. The device replaces the content by a recall, which contains the original content.
 */

const MESSAGE_TYPES_USER_CAN_RECALL = getMessageKindsWith('isRecallableByUser');

/**
 * If the message was recalled, replaces its content with a recall, which also contains the original
 * content.
 */
export function replaceContentIfRecalled(message: LocalMessage): LocalMessage {
  if (!message.isRecalled) return message;
  const recall =
    message.role === 'user'
      ? buildRecalledUserMessageContent(message)
      : parseRoleRecalledMessageAction(message);
  return recall ? { ...message, content: JSON.stringify(recall) } : message;
}

/**
 * Returns the content of a recalled user message, or null if messages of this type cannot be
 * recalled. The server does not store whether the role had seen the message, so assume "seen".
 */
function buildRecalledUserMessageContent({ content, createdAt }: LocalMessage): object | null {
  const originalPayload = parseMessageContent(content);
  if (!MESSAGE_TYPES_USER_CAN_RECALL.has(originalPayload.type)) return null;
  return {
    type: 'recalled_message',
    source: 'user_manual',
    originalType: originalPayload.type,
    originalPayload,
    recallState: 'seen',
    recalledAt: createdAt,
  };
}

/**
 * Returns the server's version of a message, with the fields that only this device stores. A
 * message that a role has recalled on this device stays recalled.
 */
export function mergeWithStoredMessage(message: LocalMessage, stored: LocalMessage): LocalMessage {
  const { showVoiceGuide, version, error } = stored;
  const merged = replaceContentIfRecalled({ ...message, showVoiceGuide, version, error });
  // If the user has recalled a message, keep the recall only if the server has it, too. Otherwise,
  // the app was closed before it could send the recall, so the message is not recalled.
  const isConfirmed = message.role === 'assistant' || isRecalledMessage(merged);
  return isRecalledMessage(stored) && isConfirmed ? { ...merged, content: stored.content } : merged;
}

const isRecalledMessage = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'recalled_message';
