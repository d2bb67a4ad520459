import type { RoleReplyFunctions } from '@/ai';
import type { ChatController } from '../ChatController';
import { recallMessage } from '../sending/recallMessage';
import { getMessagesApprovedByModeration } from './getMessagesApprovedByModeration';
import { cancelPendingRepliesTo, recordPendingReply } from './pendingReplies';

/**
 * Recalls a message of the user, and then requests the role's reaction. Resolves to false if the
 * message could not be recalled.
 */
export async function recallAndLetRoleReact(
  chat: ChatController,
  messageId: string,
  requestReaction: RoleReplyFunctions['handleRecallReaction'],
): Promise<boolean> {
  const recalled = await recallMessage(chat, messageId);
  if (!recalled) return false;
  const isUnread = recalled.recalledAction.recallState === 'unseen';
  if (isUnread) cancelPendingRepliesTo(chat.chatId, messageId);
  const allMsgs = getMessagesApprovedByModeration(chat);
  const outcome = await requestReaction({ ...recalled, allMsgs });
  // "postponed" means that an image or a recording is still being converted to text. Record a
  // pending reply, so that the role reacts afterwards, even if the conversion fails.
  if (outcome.kind === 'postponed') {
    recordPendingReply(
      chat.chatId,
      allMsgs.filter(({ id }) => id === messageId),
    );
  }
  return true;
}
