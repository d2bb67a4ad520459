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
 * The ids of the red packets that are being claimed. Stored outside of the components, because a
 * claim continues when the user leaves the chat.
 */
const packetIdsBeingClaimed = new Set<string>();

/**
 * Returns the storage key of a mark which says that the result of a claim is unknown. The mark is
 * stored on the disk, because the app may end before the response arrives.
 */
const getUnclearClaimKey = (packetId: string): string => `unclear_red_packet:${packetId}`;

/**
 * Limits the time to wait for the storage, and ignores its errors, because a claim must also work
 * if the disk is full.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

const deleteUnclearClaimMark = (packetId: string) =>
  void ignoreStorageErrors(durableStore.remove(getUnclearClaimKey(packetId)));

type RedPacketClaimOutcome =
  /** The user has received the money from a claim on this device. */
  | { kind: 'claimed'; claimedAt: string }
  /** The user has already claimed the red packet on another device. */
  | { kind: 'claimedElsewhere' }
  | { kind: 'expired' }
  /** The user can try again. */
  | { kind: 'failed' };

/** Claims a red packet on the server. Never rejects: shows a toast after an unexpected error. */
async function claimOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  // Set the mark before the request, so that it exists if the response is lost. The mark is deleted
  // when the chat has the result.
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
      // If an earlier claim on this device had no response, that claim has succeeded. Otherwise,
      // the user has claimed the red packet on another device.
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
 * Claims the red packet (a gift of money) in a role's message, and passes the new status of the
 * packet to the chat. Never rejects. Resolves to false if the red packet can still be claimed.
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

  // Load the balance again even after a failure, because the claim may have succeeded without a
  // response.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (outcome.kind === 'failed') return false;

  const isClaimedHere = outcome.kind === 'claimed';
  const updatedPacket: RedPacketAction = {
    ...packet,
    status: outcome.kind === 'expired' ? 'expired' : 'claimed',
    claimedAt: isClaimedHere ? outcome.claimedAt : undefined,
  };
  // The chat reads the new status from this atom, and stores the status in the message.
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
