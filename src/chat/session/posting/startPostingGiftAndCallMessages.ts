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

/**
 * The atoms in which other screens store gifts, transfers, red packets and calls, each with the
 * function that adds the messages about them to the chat.
 */
const GIFT_AND_CALL_POSTING_FUNCTIONS = [
  [giftParamsAtom, postMessagesAboutBoughtGifts],
  [transferParamsAtom, postMessageAboutMoneyTransfer],
  [redPacketParamsAtom, postMessageAboutClaimedRedPacket],
  [callParamsAtom, postMessagesAboutEndedCalls],
] as const;

/**
 * Posts messages about all new gifts, transfers, red packets and calls whose roles are loaded. Also
 * writes the missing memories of earlier calls.
 */
function postPendingGiftsAndCalls(): void {
  GIFT_AND_CALL_POSTING_FUNCTIONS.forEach(([, post]) => post());
  void addCallSummariesToRoleMemories();
}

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
 * Posts gifts, transfers, red packets and calls from other screens to their chats, even if these
 * chats are closed. Returns a function that stops listening.
 */
export function startPostingGiftAndCallMessages(): () => void {
  const stopFunctions = [
    ...GIFT_AND_CALL_POSTING_FUNCTIONS.map(([atom, post]) => atomStore.sub(atom, post)),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, postPendingGiftsAndCalls),
    // This event fires when the message database is ready. The memories of calls cannot be written
    // before that.
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, addCallSummariesToRoleMemories),
    summarizeCallsOnReconnect(),
  ];
  // Other screens may have stored items before this function was called, and the contacts and the
  // database may be ready already.
  postPendingGiftsAndCalls();
  return () => stopFunctions.forEach((stop) => stop());
}
