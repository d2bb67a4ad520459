import type { MessageType } from '@/ai';
import { getContacts, updateRole } from '@/core/state';
import {
  parseMessageContent,
  type LocalMessage,
  type RedPacketAction,
  type TransferAction,
} from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { getOpenOrClosedChat } from '../OpenChat';
import { changeMessage } from '../sending/changeMessage';
import { editMessage } from '../sending/editMessages';
import { postToChat } from '../sending/postToChat';
import { canWriteToRole } from '../sending/sendMessage';

/**
 * Updates a role's transfer or red packet after the user has responded, and removes it from the
 * role's list of pending items.
 */
export function updateAnsweredMoneyMessage(
  chatId: string,
  field: 'pendingTransferMessages' | 'pendingRedPacketMessages',
  answered: LocalMessage,
  isOnServer = false,
): void {
  updateRole(chatId, (role) =>
    applyPendingMessagesUpdate(role, field, { type: 'delete', deleted: [answered] }),
  );
  const chat = getOpenOrClosedChat(chatId);
  const { id, content } = answered;
  if (isOnServer) void changeMessage(chat, id, { content, isOnlyHere: true });
  else void editMessage(chat, id, parseMessageContent(content));
}

/**
 * Posts the user's transfer, or the user's response to a transfer or red packet. The role replies
 * to it.
 */
export function sendMoneyMessage(
  chatId: string,
  action: TransferAction | RedPacketAction,
  type: MessageType,
): void {
  const contact = getContacts().find(({ id }) => id === chatId);
  if (canWriteToRole(getOpenOrClosedChat(chatId), contact))
    postToChat(chatId, [JSON.stringify(action)], { type });
}
