import { waitWithTimeout } from '@/core/api';
import { durableStore } from '@/platform/durable-storage';

/*
 * If the response to a claim is lost, the app does not know whether the server has paid out the red
 * packet (a gift of money). If a later claim is rejected because the red packet was already
 * claimed, the app must know whether the earlier claim came from this device. So each claim stores
 * a mark before its request. The mark is on the disk, because the app may end before the response
 * arrives.
 */

const getStorageKey = (packetId: string): string => `unclear_red_packet:${packetId}`;

/**
 * Resolves to undefined if the storage fails or is too slow, for example because the disk is full.
 * So users can claim a red packet even without the storage.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

/**
 * Whether this device has tried to claim the red packet (a gift of money), but does not know the
 * result, for example because the response was lost. Never rejects.
 */
export async function hasPendingClaim(packetId: string): Promise<boolean> {
  const mark = await ignoreStorageErrors(durableStore.get(getStorageKey(packetId)));
  return !!mark;
}

/**
 * Stores that a claim is in progress, so that the app knows about the claim if the response is
 * lost. Call this before sending the claim. Never rejects.
 */
export async function markClaimAsPending(packetId: string): Promise<void> {
  await ignoreStorageErrors(durableStore.set(getStorageKey(packetId), 'true'));
}

/**
 * Removes the mark of `markClaimAsPending`. Call this when the chat contains the result of the
 * claim, or when the claim has certainly failed.
 */
export const clearPendingClaim = (packetId: string): void =>
  void ignoreStorageErrors(durableStore.remove(getStorageKey(packetId)));
