import { EVENTS, listen } from '@/core/events';
import {
  callParamsAtom,
  giftParamsAtom,
  redPacketParamsAtom,
  store,
  transferParamsAtom,
} from '@/core/state';
import { takeCall } from './takeCall';
import { takeGifts } from './takeGifts';
import { takeRedPacket } from './takeRedPacket';
import { takeTransfer } from './takeTransfer';

const takeAll = (): void => {
  takeGifts();
  takeTransfer();
  takeRedPacket();
  void takeCall();
};

/**
 * Brings what other screens hand over to its chat, at once and whether or not that is open. What
 * is meant for a role that this device does not know yet waits for the roles.
 */
export function followHandOvers(): () => void {
  const stops = [
    store.sub(giftParamsAtom, takeGifts),
    store.sub(transferParamsAtom, takeTransfer),
    store.sub(redPacketParamsAtom, takeRedPacket),
    store.sub(callParamsAtom, () => void takeCall()),
    listen(EVENTS.CONTACTS_INITIALIZED, takeAll),
  ];
  takeAll();
  return () => stops.forEach((stop) => stop());
}
