import { EVENTS, listen } from '@/core/events';
import {
  callParamsAtom,
  giftParamsAtom,
  redPacketParamsAtom,
  store,
  transferParamsAtom,
} from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { rememberCalls, takeCall } from './takeCall';
import { takeGifts } from './takeGifts';
import { takeRedPacket } from './takeRedPacket';
import { takeTransfer } from './takeTransfer';

const takeAll = (): void => {
  takeGifts();
  takeTransfer();
  takeRedPacket();
  takeCall();
};

/** A network that has just returned may still fail the first requests. */
const ONLINE_FOR = 5000;

function rememberCallsWhenOnline(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = subscribeNetwork((isOnline) => {
    clearTimeout(timer);
    if (isOnline) timer = setTimeout(rememberCalls, ONLINE_FOR);
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/**
 * Brings what other screens hand over to its chat, at once and whether or not that is open. What
 * is meant for a role that this device does not know yet waits for the roles.
 */
export function followHandOvers(): () => void {
  const stops = [
    store.sub(giftParamsAtom, takeGifts),
    store.sub(transferParamsAtom, takeTransfer),
    store.sub(redPacketParamsAtom, takeRedPacket),
    store.sub(callParamsAtom, takeCall),
    listen(EVENTS.CONTACTS_INITIALIZED, takeAll),
    listen(EVENTS.CONTACTS_INITIALIZED, rememberCalls),
    // The message database is in service from then on.
    listen(EVENTS.KV_MIGRATION_COMPLETED, rememberCalls),
    rememberCallsWhenOnline(),
  ];
  takeAll();
  return () => stops.forEach((stop) => stop());
}
