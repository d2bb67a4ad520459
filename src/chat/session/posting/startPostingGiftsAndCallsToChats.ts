import { EVENTS, listenToEvent } from '@/core/events';
import {
  atomStore,
  callParamsAtom,
  giftParamsAtom,
  redPacketParamsAtom,
  transferParamsAtom,
} from '@/core/state';
import { subscribeToConnectionChanges } from '@/platform/network';
import { addCallSummariesToRoleMemories } from './addCallSummariesToRoleMemories';
import { postBoughtGiftsToChats } from './postBoughtGiftsToChats';
import { postEndedCallsToChats } from './postEndedCallsToChats';
import {
  postPendingRedPacketResponseToChat,
  postPendingTransferMessageToChat,
} from './postMoneyMessages';

const postGiftsPaymentsAndCallsToChats = (): void => {
  postBoughtGiftsToChats();
  postPendingTransferMessageToChat();
  postPendingRedPacketResponseToChat();
  postEndedCallsToChats();
};

/**
 * How long to wait after the network returns before writing missing call memories, in milliseconds.
 * The first requests after an outage may still fail.
 */
const DELAY_AFTER_RECONNECT_MS = 5000;

function watchNetworkToAddVoiceCallMemories(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = subscribeToConnectionChanges((isOnline) => {
    clearTimeout(timer);
    if (isOnline) timer = setTimeout(addCallSummariesToRoleMemories, DELAY_AFTER_RECONNECT_MS);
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
export function startPostingGiftsAndCallsToChats(): () => void {
  const stopFunctions = [
    atomStore.sub(giftParamsAtom, postBoughtGiftsToChats),
    atomStore.sub(transferParamsAtom, postPendingTransferMessageToChat),
    atomStore.sub(redPacketParamsAtom, postPendingRedPacketResponseToChat),
    atomStore.sub(callParamsAtom, postEndedCallsToChats),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, postGiftsPaymentsAndCallsToChats),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, addCallSummariesToRoleMemories),
    // This event fires when the message database is ready. The summaries of calls cannot be added
    // before that.
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, addCallSummariesToRoleMemories),
    watchNetworkToAddVoiceCallMemories(),
  ];
  // Also post the gifts, payments and calls that were stored before this function was called.
  postGiftsPaymentsAndCallsToChats();
  return () => stopFunctions.forEach((stop) => stop());
}
