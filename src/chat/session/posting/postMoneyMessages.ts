import { MessageType } from '@/ai';
import type { AssetsDetail } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, createAtomResetOnSignOut, updateRole } from '@/core/state';
import {
  parseMessageContent,
  type Contact,
  type LocalMessage,
  type RedPacketMessageContent,
  type RedPacketUpdate,
  type TransferMessageContent,
  type TransferUpdate,
} from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { getOrCreateChatController } from '../ChatController';
import { changeMessageOnDevice } from '../sending/changeMessageOnDevice';
import { editMessage } from '../sending/editMessages';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { canSendMessagesToRole, validateSendMessage } from '../sending/sendingConditions';

/*
 * Messages about transfers and red packets (gifts of money). There are two steps: post a new
 * message from the user, and, if the user has responded to a role's message, update that message.
 */

/**
 * Keys of the transfers, and of the responses to transfers, that were already posted to a chat.
 * Prevents duplicates.
 */
const transferIdsAddedToChatAtom = createAtomResetOnSignOut<string[]>([]);

/**
 * Posts a message after the user has sent money to a role, or has accepted or returned money from a
 * role.
 */
export function postMessageAboutMoneyTransfer(
  { transferAction, updatedOriginalMessage: answered, skipServerSync: isOnServer }: TransferUpdate,
  role: Contact,
): void {
  const key = `${transferAction.id}:${answered?.id ?? 'send'}`;
  if (atomStore.get(transferIdsAddedToChatAtom).includes(key)) return;
  atomStore.set(transferIdsAddedToChatAtom, (keys) => [...keys, key]);

  // The role replies to this message, and the reply costs money, so skip the message if the balance
  // is too low. The transferred money is only part of the role-play, so the user loses nothing.
  if (!isOnServer && validateSendMessage(getCachedBalance())) {
    sendMoneyMessage(role, transferAction, MessageType.Transfer);
  }
  if (answered) {
    updateMoneyMessageStatus(role.id, 'pendingTransferMessages', answered, isOnServer);
  }
}

/**
 * Posts the user's response to a role's red packet (a gift of money) to the chat, and marks the red
 * packet as answered.
 */
export function postMessageAboutClaimedRedPacket(
  { updatedOriginalMessage: answered, redPacketAction, skipServerSync }: RedPacketUpdate,
  role: Contact,
): void {
  if (redPacketAction) sendMoneyMessage(role, redPacketAction, MessageType.RedPacket);
  updateMoneyMessageStatus(role.id, 'pendingRedPacketMessages', answered, skipServerSync);
}

/**
 * Reads only the cache, because the caller stores the user's transfer after this call. If the app
 * crashed during a request for the balance, the transfer would be lost.
 */
const getCachedBalance = (): number | undefined =>
  queryClient.getQueryData<AssetsDetail>([queryKeys.assets])?.asset.balance;

/** Sends the user's message about a transfer or a red packet. The role replies to the message. */
function sendMoneyMessage(
  role: Contact,
  action: TransferMessageContent | RedPacketMessageContent,
  type: MessageType,
): void {
  if (!canSendMessagesToRole(getOrCreateChatController(role.id), role)) return;
  sendUserMessagesToChat(role.id, [JSON.stringify(action)], { type });
}

/**
 * Stores the user's response to a transfer or a red packet (a gift of money). If `isOnServer` is
 * true, the server already has the response, so only this device is updated.
 */
function updateMoneyMessageStatus(
  chatId: string,
  field: 'pendingTransferMessages' | 'pendingRedPacketMessages',
  answered: LocalMessage,
  isOnServer = false,
): void {
  updateRole(chatId, (role) =>
    applyPendingMessagesUpdate(role, field, { type: 'delete', deleted: [answered] }),
  );
  const chat = getOrCreateChatController(chatId);
  const { id, content } = answered;
  if (isOnServer) void changeMessageOnDevice(chat, id, { content, isOnlyHere: true });
  else void editMessage(chat, id, parseMessageContent(content));
}
