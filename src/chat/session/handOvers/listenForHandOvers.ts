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

/**
 * Updates a role's red packet (a gift of money) after the user has opened it. If this device has to
 * send the user's response, the role replies to that.
 */
function takeRedPacket(): void {
  const params = store.get(redPacketParamsAtom);
  if (!params || !getContacts().some(({ id }) => id === params.contactId)) return;
  const { contactId, updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  store.set(redPacketParamsAtom, null);
  if (redPacketAction) sendMoneyMessage(contactId, redPacketAction, MessageType.RedPacket);
  updateRoleMoney(contactId, 'pendingRedPacketMessages', answered, skipServerSync);
}

/**
 * Keys of the transfers, and of the user's responses to transfers, that have been posted. Prevents
 * duplicates.
 */
const sentTransferKeysAtom = accountAtom<string[]>([]);

/**
 * Returns the cached balance, if any. Does not fetch it, since a crash during the request would
 * lose the transfer.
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
 * Posts gifts, transfers, red packets and calls from other screens to the right chat, whether or
 * not that chat is open. Items for a role that is not loaded yet are posted once the contacts are
 * loaded. Returns a function that stops listening.
 */
export function listenForHandOvers(): () => void {
  const stopFunctions = [
    store.sub(giftParamsAtom, takeGifts),
    store.sub(transferParamsAtom, takeTransfer),
    store.sub(redPacketParamsAtom, takeRedPacket),
    store.sub(callParamsAtom, takeCalls),
    listen(EVENTS.CONTACTS_INITIALIZED, takeAllHandOvers),
    listen(EVENTS.CONTACTS_INITIALIZED, addMissingCallMemories),
    // This event says that the message database can be used.
    listen(EVENTS.KV_MIGRATION_COMPLETED, addMissingCallMemories),
    rememberCallsWhenOnline(),
  ];
  takeAllHandOvers();
  return () => stopFunctions.forEach((stop) => stop());
}
