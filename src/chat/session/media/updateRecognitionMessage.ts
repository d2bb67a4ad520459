import { logger } from '@/core/diagnostics';
import { readContent } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { oweReply } from '../replies/dueReplies';
import { getCheckedMessages } from '../replies/getCheckedMessages';
import { changeShown } from '../sending/changeShown';
import { uploadMessage } from '../sending/uploads';
import type { MediaAction, MediaChanges } from './types';

/** The message with the changes, or nothing when it has become another one, such as a recall. */
function change(content: string, changes: MediaChanges): MediaAction | undefined {
  const action = readContent(content);
  if (action.type !== 'user_image' && action.type !== 'user_voice') return undefined;
  return { ...action, ...changes } as MediaAction;
}

/** No message goes ahead of its file. A recording travels as the words that it says. */
const canTravel = ({ type, qiniuUrl, status }: MediaAction): boolean =>
  Boolean(qiniuUrl) && (type === 'user_image' || status === 'completed');

/**
 * Writes down how far a picture or a recording of the user has come, here at once and then on the
 * server. The server's answer is not waited for. The role then owes a reply; a group answers by
 * itself.
 */
export async function updateRecognitionMessage(
  chat: OpenChat,
  messageId: string,
  changes: MediaChanges,
  { owesReply = true }: { owesReply?: boolean } = {},
): Promise<void> {
  if (!chat.isSameSession()) return;
  const messages = getCheckedMessages(chat);
  const isUnderstood = changes.status === 'completed';
  if (owesReply && isUnderstood && messages.some(({ id }) => id === messageId)) {
    // Before it shows: the change of the list has the role answer what is due, once.
    oweReply(chat.chatId, messages);
  }
  changeShown(chat, messageId, (message) => {
    const action = change(message.content, changes);
    if (!action) return message;
    const syncStatus = canTravel(action) ? 'pending' : 'local';
    return { ...message, content: JSON.stringify(action), syncStatus };
  });
  if (!shouldUseDatabase(chat.chatId)) return;
  try {
    const ready = await MessageRepository.inTransaction(async (messages) => {
      const stored = await messages.getById(messageId);
      const action = stored && change(stored.content, changes);
      if (!action) return null;
      await messages.updateContent(messageId, JSON.stringify(action), !canTravel(action));
      return canTravel(action) ? messages.getById(messageId) : null;
    });
    if (ready) void uploadMessage(chat, ready);
  } catch (error) {
    logger.error('Failed to update recognition message in local DB:', error);
  }
}
