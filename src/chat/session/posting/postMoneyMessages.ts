import { MessageType } from '@/ai';
import type { AssetsDetail } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';
import {
  atomStore,
  createAtomResetOnSignOut,
  getContacts,
  redPacketParamsAtom,
  transferParamsAtom,
  updateRole,
} from '@/core/state';
import {
  parseMessageContent,
  type LocalMessage,
  type RedPacketAction,
  type TransferAction,
} from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import { getOrCreateChatController } from '../ChatController';
import { changeMessageOnDevice } from '../sending/changeMessageOnDevice';
import { editMessage } from '../sending/editMessages';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { canSendMessagesToRole, validateSendMessage } from '../sending/sendMessage';

/*
 * Transfers and red packets (gifts of money). The user answers them on other screens, which store
 * the result in an atom. There are two steps: a new message from the user, and an update of the
 * role's message that the user has answered.
 */

/**
 * Keys of the transfers, and of the responses to transfers, that were already posted to a chat.
 * Prevents duplicates.
 */
const postedTransferKeysAtom = createAtomResetOnSignOut<string[]>([]);

/**
 * Posts a message about the transfer in `transferParamsAtom`: the user's own transfer, or the
 * user's response to a transfer from the role.
 */
export function postPendingTransferMessageToChat(): void {
  const params = atomStore.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync: isOnServer } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  const role = getContacts().find((one) => [receiverRoleId, transferRoleId].includes(one.id));
  // If the contacts are not loaded yet, do nothing: `startPostingGiftsAndCallsToChats` calls this function
  // again when they are loaded.
  if (!role) return;
  atomStore.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (atomStore.get(postedTransferKeysAtom).includes(key)) return;
  atomStore.set(postedTransferKeysAtom, (keys) => [...keys, key]);

  // Post no message if another device has already posted it, or if the balance is too low for the
  // role's reply. The user loses no money, because transfers are only part of the role-play.
  if (!isOnServer && validateSendMessage(getCachedBalance())) {
    sendMoneyMessage(role.id, transferAction, MessageType.Transfer);
  }
  if (answered) {
    markTransferOrRedPacketAsAnswered(role.id, 'pendingTransferMessages', answered, isOnServer);
  }
}

/**
 * Handles a role's red packet that the user has opened: posts the user's response, if there is one,
 * and updates the red packet in the chat.
 */
export function postPendingRedPacketResponseToChat(): void {
  const params = atomStore.get(redPacketParamsAtom);
  // If the contacts are not loaded yet, do nothing: `startPostingGiftsAndCallsToChats` calls this function again
  // when they are loaded.
  if (!params || !getContacts().some(({ id }) => id === params.contactId)) return;
  const { contactId, updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  atomStore.set(redPacketParamsAtom, null);
  if (redPacketAction) sendMoneyMessage(contactId, redPacketAction, MessageType.RedPacket);
  markTransferOrRedPacketAsAnswered(
    contactId,
    'pendingRedPacketMessages',
    answered,
    skipServerSync,
  );
}

/**
 * Returns the cached balance, if any. Does not fetch the balance, since a crash during the request
 * would lose the transfer.
 */
const getCachedBalance = (): number | undefined =>
  queryClient.getQueryData<AssetsDetail>([queryKeys.assets])?.asset.balance;

/** Posts a message of the user about money. The role replies to it. */
function sendMoneyMessage(
  chatId: string,
  action: TransferAction | RedPacketAction,
  type: MessageType,
): void {
  const contact = getContacts().find(({ id }) => id === chatId);
  if (!canSendMessagesToRole(getOrCreateChatController(chatId), contact)) return;
  sendUserMessagesToChat(chatId, [JSON.stringify(action)], { type });
}

/**
 * Stores the user's response to a transfer or a red packet (a gift of money), which is then no
 * longer pending. If `isOnServer` is true, the server already has the response, so only this device
 * is updated.
 */
function markTransferOrRedPacketAsAnswered(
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
