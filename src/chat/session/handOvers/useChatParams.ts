import { useAtomValue, type Atom } from 'jotai';
import { useEffect, useEffectEvent } from 'react';
import {
  callParamsAtom,
  giftParamsAtom,
  redPacketParamsAtom,
  transferParamsAtom,
} from '@/core/state';

interface ChatParamsHandlers {
  handleSendTransfer: () => unknown;
  handleSendRedPacket: () => unknown;
  handleSendCallRecord: () => unknown;
  handleSendGift: () => unknown;
}

/** What waits when the chat opens is taken then. */
function useHandOver(atom: Atom<unknown>, take: () => unknown, isReady: boolean): void {
  const value = useAtomValue(atom);
  const takeIt = useEffectEvent(take);
  useEffect(() => {
    if (value && isReady) takeIt();
  }, [value, isReady]);
}

/** Takes what other screens hand to the chat, as soon as its messages are there. */
export function useChatParams(handlers: ChatParamsHandlers, isReady: boolean): void {
  useHandOver(transferParamsAtom, handlers.handleSendTransfer, isReady);
  useHandOver(redPacketParamsAtom, handlers.handleSendRedPacket, isReady);
  useHandOver(callParamsAtom, handlers.handleSendCallRecord, isReady);
  useHandOver(giftParamsAtom, handlers.handleSendGift, isReady);
}
