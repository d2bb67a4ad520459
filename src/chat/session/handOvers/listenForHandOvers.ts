import { MessageType } from '@/ai';
import type { AssetsDetail } from '@/core/balance';
import { EVENTS, listenToEvent } from '@/core/events';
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
import { sendMoneyMessage, updateAnsweredMoneyMessage } from './moneyMessages';
import { addMissingCallMemories, postEndedCalls } from './postEndedCalls';
import { postBoughtGifts } from './postBoughtGifts';

/**
 * Updates a role's red packet (a gift of money) after the user has opened it. If `redPacketAction`
 * contains the user's response, also posts that response as a message, to which the role replies.
 */
function handleRedPacketResponse(): void {
  const params = store.get(redPacketParamsAtom);
  if (!params || !getContacts().some(({ id }) => id === params.contactId)) return;
  const { contactId, updatedOriginalMessage: answered, redPacketAction, skipServerSync } = params;
  store.set(redPacketParamsAtom, null);
  if (redPacketAction) sendMoneyMessage(contactId, redPacketAction, MessageType.RedPacket);
  updateAnsweredMoneyMessage(contactId, 'pendingRedPacketMessages', answered, skipServerSync);
}

/**
 * Keys of the transfers, and of the user's responses to transfers, that have been posted. Prevents
 * duplicates.
 */
const postedTransferKeysAtom = accountAtom<string[]>([]);

/**
 * Returns the cached balance, if any. Does not fetch the balance, since a crash during the request
 * would lose the transfer.
 */
const getKnownBalance = (): number | undefined =>
  queryClient.getQueryData<AssetsDetail>([queryKeys.assets])?.asset.balance;

/** Sends the user's transfer to a role, or the user's response to a transfer from the role. */
function postTransfer(): void {
  const params = store.get(transferParamsAtom);
  if (!params) return;
  const { transferAction, updatedOriginalMessage: answered, skipServerSync } = params;
  const { id, receiverRoleId, transferRoleId } = transferAction;
  const role = getContacts().find((one) => [receiverRoleId, transferRoleId].includes(one.id));
  if (!role) return;
  store.set(transferParamsAtom, null);
  const key = `${id}:${answered?.id ?? 'send'}`;
  if (store.get(postedTransferKeysAtom).includes(key)) return;
  store.set(postedTransferKeysAtom, (keys) => [...keys, key]);

  if (!skipServerSync && validateSendMessage(getKnownBalance())) {
    sendMoneyMessage(role.id, transferAction, MessageType.Transfer);
  }
  if (answered)
    updateAnsweredMoneyMessage(role.id, 'pendingTransferMessages', answered, skipServerSync);
}

const handleAllHandOvers = (): void => {
  postBoughtGifts();
  postTransfer();
  handleRedPacketResponse();
  postEndedCalls();
};

/**
 * How long to wait after the network returns before writing missing call memories, in milliseconds.
 * The first requests after an outage may still fail.
 */
const DELAY_AFTER_RECONNECT_MS = 5000;

function addMissingCallMemoriesWhenOnline(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = subscribeNetwork((isOnline) => {
    clearTimeout(timer);
    if (isOnline) timer = setTimeout(addMissingCallMemories, DELAY_AFTER_RECONNECT_MS);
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
    store.sub(giftParamsAtom, postBoughtGifts),
    store.sub(transferParamsAtom, postTransfer),
    store.sub(redPacketParamsAtom, handleRedPacketResponse),
    store.sub(callParamsAtom, postEndedCalls),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, handleAllHandOvers),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, addMissingCallMemories),
    // Fired when the message database is ready.
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, addMissingCallMemories),
    addMissingCallMemoriesWhenOnline(),
  ];
  handleAllHandOvers();
  return () => stopFunctions.forEach((stop) => stop());
}
