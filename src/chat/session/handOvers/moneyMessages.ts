import type { MessageType } from '@/ai';
import { changeRole, getContacts } from '@/core/state';
import { readContent, type LocalMessage, type RedPacketAction, type TransferAction } from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { getChat } from '../OpenChat';
import { changeMessage } from '../sending/changeMessage';
import { editMessage } from '../sending/editMessages';
import { postToChat } from '../sending/postToChat';
import { canWriteTo } from '../sending/sendMessage';

/** What became of a role's money, which no longer waits for the user. */
export function settleRoleMoney(
  chatId: string,
  field: 'pendingTransferMessages' | 'pendingRedPacketMessages',
  answered: LocalMessage,
  isOnServer = false,
): void {
  changeRole(chatId, (role) =>
    applyPendingMessagesUpdate(role, field, { type: 'delete', deleted: [answered] }),
  );
  const chat = getChat(chatId);
  const { id, content } = answered;
  if (isOnServer) void changeMessage(chat, id, { content, isOnlyHere: true });
  else void editMessage(chat, id, readContent(content));
}

/** Tells the role what the user did with money, and has it answer. */
export function sendMoneyMessage(
  chatId: string,
  action: TransferAction | RedPacketAction,
  type: MessageType,
): void {
  const contact = getContacts().find(({ id }) => id === chatId);
  if (canWriteTo(getChat(chatId), contact)) postToChat(chatId, [JSON.stringify(action)], { type });
}
