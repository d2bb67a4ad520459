import { MessageType } from '@/ai';
import { redPacketParamsAtom, store } from '@/core/state';
import { sendMoneyMessage, settleRoleMoney } from './moneyMessages';
import type { Receiver } from './types';

/** Shows what became of a red packet of this chat, and tells the role of one that was claimed. */
export function takeRedPacket(receiver: Receiver): void {
  const { chat } = receiver;
  const params = store.get(redPacketParamsAtom);
  if (params?.contactId !== chat.chatId) return;
  const { updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  store.set(redPacketParamsAtom, null);
  settleRoleMoney(chat, 'pendingRedPacketMessages', answered, skipServerSync);
  if (redPacketAction) sendMoneyMessage(receiver, redPacketAction, MessageType.RedPacket);
}
