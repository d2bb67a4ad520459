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
function useHandOver(atom: Atom<unknown>, take: () => unknown, readyChatId?: string): void {
  const value = useAtomValue(atom);
  const takeIt = useEffectEvent(take);
  useEffect(() => {
    if (value && readyChatId) takeIt();
  }, [value, readyChatId]);
}

/**
 * Takes what other screens hand to the chat, as soon as its messages are there. One screen may show
 * another chat later, for which something may have waited.
 */
export function useChatParams(handlers: ChatParamsHandlers, readyChatId?: string): void {
  useHandOver(transferParamsAtom, handlers.handleSendTransfer, readyChatId);
  useHandOver(redPacketParamsAtom, handlers.handleSendRedPacket, readyChatId);
  useHandOver(callParamsAtom, handlers.handleSendCallRecord, readyChatId);
  useHandOver(giftParamsAtom, handlers.handleSendGift, readyChatId);
}
