import type { MessageType } from '@/ai';
import { logger } from '@/core/diagnostics';
import { changeRole } from '@/core/state';
import { readContent, type LocalMessage, type RedPacketAction, type TransferAction } from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { changeShown } from '../sending/changeShown';
import { editMessage } from '../sending/editMessages';
import { addMessage, canWriteTo } from '../sending/sendMessage';
import type { Receiver } from './types';

/** What became of a role's money, which no longer waits for the user. */
export function settleRoleMoney(
  chat: OpenChat,
  field: 'pendingTransferMessages' | 'pendingRedPacketMessages',
  answered: LocalMessage,
  isOnServer = false,
): void {
  changeRole(chat.chatId, (role) =>
    applyPendingMessagesUpdate(role, field, { type: 'delete', deleted: [answered] }),
  );
  const { id, content } = answered;
  if (!isOnServer) {
    void editMessage(chat.latest, id, readContent(content));
    return;
  }
  changeShown(chat, id, (message) => ({ ...message, content }));
  if (!shouldUseDatabase(chat.chatId)) return;
  MessageRepository.updateContent(id, content, true).catch((error: unknown) =>
    logger.error('Failed to update red packet message in local DB:', error),
  );
}

/** Tells the role what the user did with money, and has it answer. */
export function sendMoneyMessage(
  { chat, contact, resetWaitTimer, handleGenerateWithReplyMode }: Receiver,
  action: TransferAction | RedPacketAction,
  type: MessageType,
): void {
  if (!canWriteTo(chat, contact)) return;
  resetWaitTimer();
  const { message } = addMessage(chat.latest, { content: JSON.stringify(action), type, contact });
  handleGenerateWithReplyMode(message);
}
