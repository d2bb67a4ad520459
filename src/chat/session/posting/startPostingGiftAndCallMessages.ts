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
import { postMessagesAboutBoughtGifts } from './postMessagesAboutBoughtGifts';
import { postMessagesAboutEndedCalls } from './postMessagesAboutEndedCalls';
import {
  postMessageAboutClaimedRedPacket,
  postMessageAboutMoneyTransfer,
} from './postMoneyMessages';

const postGiftPaymentAndCallMessages = (): void => {
  postMessagesAboutBoughtGifts();
  postMessageAboutMoneyTransfer();
  postMessageAboutClaimedRedPacket();
  postMessagesAboutEndedCalls();
};

/**
 * How long to wait after the network returns before writing missing call memories, in milliseconds.
 * The first requests after an outage may still fail.
 */
const DELAY_AFTER_RECONNECT_MS = 5000;

function summarizeCallsOnReconnect(): () => void {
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
export function startPostingGiftAndCallMessages(): () => void {
  const stopFunctions = [
    atomStore.sub(giftParamsAtom, postMessagesAboutBoughtGifts),
    atomStore.sub(transferParamsAtom, postMessageAboutMoneyTransfer),
    atomStore.sub(redPacketParamsAtom, postMessageAboutClaimedRedPacket),
    atomStore.sub(callParamsAtom, postMessagesAboutEndedCalls),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, postGiftPaymentAndCallMessages),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, addCallSummariesToRoleMemories),
    // This event fires when the message database is ready. The summaries of calls cannot be added
    // before that.
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, addCallSummariesToRoleMemories),
    summarizeCallsOnReconnect(),
  ];
  // Also post the gifts, payments and calls that were stored before this function was called.
  postGiftPaymentAndCallMessages();
  return () => stopFunctions.forEach((stop) => stop());
}
