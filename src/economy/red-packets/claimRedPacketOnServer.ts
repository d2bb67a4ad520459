import { claimRedPacket } from '@/ai/red-packets';
import { getServerError, mayServerHaveProcessedRequest, waitWithTimeout } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { durableStore } from '@/platform/durable-storage';

const RED_PACKET_CLAIMED_ERROR_CODE = 2602;
const RED_PACKET_EXPIRED_ERROR_CODE = 2606;

export type RedPacketClaimOutcome =
  /** The user has received the money from a claim on this device. */
  | { kind: 'claimed'; claimedAt: string }
  /** The user has already claimed the red packet on another device. */
  | { kind: 'claimedElsewhere' }
  | { kind: 'expired' }
  /** The claim has failed, or its result is unclear. The user can try again. */
  | { kind: 'failed'; error?: unknown };

/*
 * Each claim stores a mark on the disk before its request, because the response may be lost, or the
 * app may end before it arrives. If a later claim finds the mark, and the server reports that the
 * red packet is already claimed, the money has gone to the claim on this device.
 */

const getMarkKey = (packetId: string): string => `unclear_red_packet:${packetId}`;

/**
 * Resolves to undefined if the storage fails or is too slow, so that users can still claim the red
 * packet.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

/**
 * Deletes the mark of a claim, and ignores storage errors. Call this when the chat contains the
 * result of the claim.
 */
export const forgetRedPacketClaim = (packetId: string): void =>
  void ignoreStorageErrors(durableStore.remove(getMarkKey(packetId)));

/** Claims a red packet (a gift of money). Never rejects. */
export async function claimRedPacketOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  const markKey = getMarkKey(packetId);
  const mark = await ignoreStorageErrors(durableStore.get(markKey));
  const isRetry = !!mark;
  if (!isRetry) await ignoreStorageErrors(durableStore.set(markKey, 'true'));
  try {
    const response = await claimRedPacket({ recordId: packetId });
    // Without a time, it is unclear whether the claim has succeeded, so the next claim finds out.
    return response?.claimedAt
      ? { kind: 'claimed', claimedAt: response.claimedAt }
      : { kind: 'failed' };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === RED_PACKET_EXPIRED_ERROR_CODE) return { kind: 'expired' };
    if (code === RED_PACKET_CLAIMED_ERROR_CODE) {
      return isRetry
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    const isUnclear = isRetry || mayServerHaveProcessedRequest(error);
    if (!isUnclear) forgetRedPacketClaim(packetId);
    return { kind: 'failed', error };
  }
}
