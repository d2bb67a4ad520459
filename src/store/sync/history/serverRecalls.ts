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

/**
 * Returns the content that replaces a message after the user has recalled it. Returns null if
 * messages of this type cannot be recalled. `recallState` is always "seen", because the server does
 * not store whether the role had read the message.
 */
function buildRecalledUserMessageContent({ content, createdAt }: LocalMessage): object | null {
  const originalPayload = parseMessageContent(content);
  if (!MESSAGE_KINDS_USER_CAN_RECALL.has(originalPayload.type)) return null;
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
 * Merges a message from the server with its copy on this device. If only the copy is recalled, the
 * message stays recalled if a role has recalled it, but not if the user has.
 */
export function mergeWithStoredMessage(message: LocalMessage, stored: LocalMessage): LocalMessage {
  const { showVoiceGuide, version, error } = stored;
  const merged = replaceContentIfRecalled({ ...message, showVoiceGuide, version, error });
  // Keep the recall of a role, because the app sends it to the server again after a failure. The
  // user's recall is not sent again after a restart of the app, so keep it only if the server has
  // recalled the message, too.
  const isConfirmed = message.role === 'assistant' || isRecalledMessage(merged);
  return isRecalledMessage(stored) && isConfirmed ? { ...merged, content: stored.content } : merged;
}

const isRecalledMessage = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'recalled_message';
