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
import { canWriteTo } from '../sending/sendMessage';

/**
 * Updates a role's transfer or red packet after the user has responded to it, and removes it from
 * those that wait for the user.
 */
export function updateRoleMoney(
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

/** Sends a message about the user's response to money, and has the role reply. */
export function sendMoneyMessage(
  chatId: string,
  action: TransferAction | RedPacketAction,
  type: MessageType,
): void {
  const contact = getContacts().find(({ id }) => id === chatId);
  if (canWriteTo(getOpenOrClosedChat(chatId), contact))
    postToChat(chatId, [JSON.stringify(action)], { type });
}
