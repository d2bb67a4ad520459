import { claimRedPacket } from '@/ai/red-packets';
import { mayHaveHappened, readFailure, tellOnce, waitBriefly } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { redPacketParamsAtom, store } from '@/core/state';
import type { LocalMessage, RedPacketAction } from '@/model';
import { durableStore } from '@/platform/durable-storage';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { readRedPacket } from './readRedPacket';
import { trackRedPacket } from './trackRedPacket';

const ALREADY_CLAIMED = 2602;
const EXPIRED = 2606;

/** Packets that are being claimed, also after their chat was left. */
const inHand = new Set<string>();

/** Stands for a packet whose claim may get through without an answer: the app may die over it. */
const keyOf = (recordId: string): string => `unclear_red_packet:${recordId}`;

/** A disk that takes nothing is no reason to claim nothing. */
const tryDisk = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitBriefly(work).catch(() => undefined);

const forgetUnclear = (recordId: string) => void tryDisk(durableStore.remove(keyOf(recordId)));

/** With a time, the user has just been given the money. */
type Outcome = Pick<RedPacketAction, 'status' | 'claimedAt'>;

/** Nothing when the packet can still be claimed. */
async function claim(recordId: string): Promise<Outcome | undefined> {
  const wasUnclear = Boolean(await tryDisk(durableStore.get(keyOf(recordId))));
  if (!wasUnclear) await tryDisk(durableStore.set(keyOf(recordId), 'true'));
  try {
    const answer = await claimRedPacket({ recordId });
    return answer?.claimedAt ? { status: 'claimed', claimedAt: answer.claimedAt } : undefined;
  } catch (error) {
    const { code } = readFailure(error);
    if (code === EXPIRED) return { status: 'expired' };
    if (code === ALREADY_CLAIMED) {
      // By this device, whose first claim has got through without an answer.
      const claimedAt = wasUnclear ? new Date(getServerTime()).toISOString() : undefined;
      return { status: 'claimed', claimedAt };
    }
    if (!wasUnclear && !mayHaveHappened(error)) forgetUnclear(recordId);
    tellOnce(error, i18n.t('领取失败，请稍后重试'), { providerKey: MODAL_TOAST });
    return undefined;
  }
}

/**
 * Claims the packet of a role's message and tells the chat what has become of it. Answers whether
 * that is settled.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = readRedPacket(message);
  if (!packet || inHand.has(packet.id)) return false;
  const signal = getSessionSignal();
  inHand.add(packet.id);
  const claiming = claim(packet.id);
  trackRedPacket('redeem_red_packet_click', packet);
  const outcome = await claiming;
  inHand.delete(packet.id);
  if (signal.aborted) return false;

  // Also without an answer the money may be there.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (!outcome) return false;
  const redPacketAction = { ...packet, ...outcome };
  const isExpired = outcome.status === 'expired';
  store.set(redPacketParamsAtom, {
    contactId,
    updatedOriginalMessage: { ...message, content: JSON.stringify(redPacketAction) },
    ...(outcome.claimedAt && { redPacketAction }),
  });
  forgetUnclear(packet.id);
  if (!outcome.claimedAt) {
    toast.error(i18n.t(isExpired ? '手慢了，红包已过期' : '红包已领取'), {
      id: 'red-packet-claim',
      duration: 3000,
    });
  }
  return true;
}
