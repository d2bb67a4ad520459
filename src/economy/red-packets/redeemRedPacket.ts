import { claimRedPacket } from '@/ai/red-packets';
import { getServerError, mayHaveSucceeded, showErrorToast, waitWithTimeout } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { redPacketParamsAtom, store } from '@/core/state';
import type { LocalMessage, RedPacketAction } from '@/model';
import { durableStore } from '@/platform/durable-storage';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { readRedPacket } from './readRedPacket';
import { trackRedPacket } from './trackRedPacket';

const ALREADY_CLAIMED_CODE = 2602;
const EXPIRED_CODE = 2606;

/**
 * The ids of the red packets that are being claimed. A claim continues when the user leaves the
 * chat, so these ids are kept outside of the components.
 */
const packetIdsBeingClaimed = new Set<string>();

/**
 * The storage key that marks a claim without a known result. The mark is on the disk, because the
 * app may end before the response arrives.
 */
const getUnclearClaimKey = (packetId: string): string => `unclear_red_packet:${packetId}`;

/** Ignores errors and delays of the storage, because a claim must also work on a full disk. */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

const deleteUnclearClaimMark = (packetId: string) =>
  void ignoreStorageErrors(durableStore.remove(getUnclearClaimKey(packetId)));

type RedPacketClaimOutcome =
  /** The user has received the money through a claim on this device. */
  | { kind: 'claimed'; claimedAt: string }
  /** Another device has claimed the red packet before. */
  | { kind: 'claimedElsewhere' }
  | { kind: 'expired' }
  /** The user can try again. */
  | { kind: 'failed' };

/** Claims a red packet on the server. Never rejects: shows a toast after an unexpected error. */
async function claimOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  // Set the mark before the request. It stays until the chat has the result.
  const wasUnclear = Boolean(
    await ignoreStorageErrors(durableStore.get(getUnclearClaimKey(packetId))),
  );
  if (!wasUnclear)
    await ignoreStorageErrors(durableStore.set(getUnclearClaimKey(packetId), 'true'));
  try {
    const response = await claimRedPacket({ recordId: packetId });
    if (!response?.claimedAt) return { kind: 'failed' };
    return { kind: 'claimed', claimedAt: response.claimedAt };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === EXPIRED_CODE) return { kind: 'expired' };
    if (code === ALREADY_CLAIMED_CODE) {
      // If an earlier claim from this device had no response, that claim has succeeded.
      return wasUnclear
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    const hasNeverSucceeded = !wasUnclear && !mayHaveSucceeded(error);
    if (hasNeverSucceeded) deleteUnclearClaimMark(packetId);
    showErrorToast(error, i18n.t('领取失败，请稍后重试'), { providerKey: MODAL_TOAST_PROVIDER });
    return { kind: 'failed' };
  }
}

/**
 * Claims the red packet (a gift of money) in a role's message, and passes its new status to the
 * chat. Never rejects. Resolves to false if the red packet can still be claimed.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = readRedPacket(message);
  if (!packet || packetIdsBeingClaimed.has(packet.id)) return false;
  const signal = getSessionSignal();
  trackRedPacket('redeem_red_packet_click', packet);
  packetIdsBeingClaimed.add(packet.id);
  const outcome = await claimOnServer(packet.id).finally(() =>
    packetIdsBeingClaimed.delete(packet.id),
  );
  if (signal.aborted) return false;

  // Fetch the balance even after a failure: the claim may have succeeded without a response.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (outcome.kind === 'failed') return false;

  const isClaimedHere = outcome.kind === 'claimed';
  const updatedPacket: RedPacketAction = {
    ...packet,
    status: outcome.kind === 'expired' ? 'expired' : 'claimed',
    claimedAt: isClaimedHere ? outcome.claimedAt : undefined,
  };
  // The chat takes the new status from this atom, and stores it in the message.
  store.set(redPacketParamsAtom, {
    contactId,
    updatedOriginalMessage: { ...message, content: JSON.stringify(updatedPacket) },
    redPacketAction: isClaimedHere ? updatedPacket : undefined,
  });
  deleteUnclearClaimMark(packet.id);
  if (!isClaimedHere) {
    toast.error(i18n.t(outcome.kind === 'expired' ? '手慢了，红包已过期' : '红包已领取'), {
      id: 'red-packet-claim',
      duration: 3000,
    });
  }
  return true;
}
