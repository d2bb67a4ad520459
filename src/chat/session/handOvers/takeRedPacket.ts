import { MessageType } from '@/ai';
import { getContacts, redPacketParamsAtom, store } from '@/core/state';
import { sendMoneyMessage, settleRoleMoney } from './moneyMessages';

/** Shows what became of a role's red packet, and tells the role of one that was claimed. */
export function takeRedPacket(): void {
  const params = store.get(redPacketParamsAtom);
  if (!params || !getContacts().some(({ id }) => id === params.contactId)) return;
  const { contactId, updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  store.set(redPacketParamsAtom, null);
  if (redPacketAction) sendMoneyMessage(contactId, redPacketAction, MessageType.RedPacket);
  settleRoleMoney(contactId, 'pendingRedPacketMessages', answered, skipServerSync);
}
