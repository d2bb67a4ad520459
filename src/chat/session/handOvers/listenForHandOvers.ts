import { MessageType } from '@/ai';
import type { AssetsDetail } from '@/core/balance';
import { EVENTS, listen } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import {
  accountAtom,
  callParamsAtom,
  getContacts,
  giftParamsAtom,
  redPacketParamsAtom,
  store,
  transferParamsAtom,
} from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { validateSendMessage } from '../sending/sendMessage';
import { sendMoneyMessage, updateRoleMoney } from './moneyMessages';
import { addMissingCallMemories, takeCalls } from './takeCalls';
import { takeGifts } from './takeGifts';

/** Updates a role's red packet, and has the role reply if the user has claimed it here. */
function takeRedPacket(): void {
  const params = store.get(redPacketParamsAtom);
  if (!params || !getContacts().some(({ id }) => id === params.contactId)) return;
  const { contactId, updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  store.set(redPacketParamsAtom, null);
  if (redPacketAction) sendMoneyMessage(contactId, redPacketAction, MessageType.RedPacket);
  updateRoleMoney(contactId, 'pendingRedPacketMessages', answered, skipServerSync);
}

/**
 * Ids of the transfers that were sent, and of the user's responses to transfers, so that none is
 * sent twice.
 */
const sentTransferKeysAtom = accountAtom<string[]>([]);

/**
 * Returns the cached balance, if any. Fetching it would take time, in which a crash could lose the
 * transfer.
 */
const getKnownBalance = (): number | undefined =>
  queryClient.getQueryData<AssetsDetail>([queryKeys.assets])?.asset.balance;

/** Sends the user's transfer to a role, or the user's response to a transfer from the role. */
function takeTransfer(): void {
  const params = store.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  const role = getContacts().find((one) => [receiverRoleId, transferRoleId].includes(one.id));
  if (!role) return;
  store.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (store.get(sentTransferKeysAtom).includes(key)) return;
  store.set(sentTransferKeysAtom, (keys) => [...keys, key]);

  if (!skipServerSync && validateSendMessage(getKnownBalance())) {
    sendMoneyMessage(role.id, transferAction, MessageType.Transfer);
  }
  if (answered) updateRoleMoney(role.id, 'pendingTransferMessages', answered, skipServerSync);
}

const takeAllHandOvers = (): void => {
  takeGifts();
  takeTransfer();
  takeRedPacket();
  takeCalls();
};

/** Delay after the network returns, in milliseconds. The first requests may still fail. */
const ONLINE_DELAY_MS = 5000;

function rememberCallsWhenOnline(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = subscribeNetwork((isOnline) => {
    clearTimeout(timer);
    if (isOnline) timer = setTimeout(addMissingCallMemories, ONLINE_DELAY_MS);
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/**
 * Takes what other screens hand over (gifts, transfers, red packets and calls), and posts it to the
 * right chat, whether or not that chat is open. If the role is not loaded yet, it waits for the
 * role. Returns a function that stops this.
 */
export function listenForHandOvers(): () => void {
  const stopFunctions = [
    store.sub(giftParamsAtom, takeGifts),
    store.sub(transferParamsAtom, takeTransfer),
    store.sub(redPacketParamsAtom, takeRedPacket),
    store.sub(callParamsAtom, takeCalls),
    listen(EVENTS.CONTACTS_INITIALIZED, takeAllHandOvers),
    listen(EVENTS.CONTACTS_INITIALIZED, addMissingCallMemories),
    // From then on, the message database can be used.
    listen(EVENTS.KV_MIGRATION_COMPLETED, addMissingCallMemories),
    rememberCallsWhenOnline(),
  ];
  takeAllHandOvers();
  return () => stopFunctions.forEach((stop) => stop());
}
