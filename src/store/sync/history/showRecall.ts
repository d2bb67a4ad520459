import { kindsThat, readContent, type LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from '../roleRecall';

const RECALLABLE = kindsThat('isRecallableByUser');

/**
 * The server keeps the words of a message that was taken back, and marks it. The mark is not
 * stored, so the content has to say it. How the role took a recall on another device is not known;
 * it counts as seen.
 */
export function showRecall(message: LocalMessage): LocalMessage {
  if (!message.isRecalled) return message;
  const recalled =
    message.role === 'user' ? toUserRecall(message) : parseRoleRecalledMessageAction(message);
  return recalled ? { ...message, content: JSON.stringify(recalled) } : message;
}

function toUserRecall({ content, createdAt }: LocalMessage): object | null {
  const said = readContent(content);
  if (!RECALLABLE.has(said.type)) return null;
  return {
    type: 'recalled_message',
    source: 'user_manual',
    originalType: said.type,
    originalPayload: said,
    recallState: 'seen',
    recalledAt: createdAt,
  };
}
