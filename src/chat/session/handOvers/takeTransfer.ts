import { MessageType } from '@/ai';
import { findBalance } from '@/core/balance';
import { store, transferParamsAtom } from '@/core/state';
import { validateSendMessage } from '../sending/sendMessage';
import { sendMoneyMessage, settleRoleMoney } from './moneyMessages';
import type { Receiver } from './types';

/** Sends a transfer, or the answer to one of the role's, if it belongs to this chat. */
export async function takeTransfer(receiver: Receiver): Promise<void> {
  const { chat } = receiver;
  const params = store.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  if (![receiverRoleId, transferRoleId].includes(chat.chatId)) return;
  store.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (key === chat.lastTransferKey) return;
  chat.lastTransferKey = key;

  if (answered) settleRoleMoney(chat, 'pendingTransferMessages', answered, skipServerSync);
  if (skipServerSync || !validateSendMessage(await findBalance())) return;
  sendMoneyMessage(receiver, transferAction, MessageType.Transfer);
}
