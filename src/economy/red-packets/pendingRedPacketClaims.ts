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
 * Waits until a storage operation ends or a timeout expires, and ignores errors. So users can claim
 * a red packet even if the disk is full.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

/**
 * Resolves to whether the user has claimed the red packet on this device, but the result is
 * unknown, for example after a lost response. Never rejects.
 */
export async function hasPendingClaim(packetId: string): Promise<boolean> {
  const mark = await ignoreStorageErrors(durableStore.get(getStorageKey(packetId)));
  return !!mark;
}

/** Marks the result of a claim as unknown. Call this before sending the claim. Never rejects. */
export async function markClaimAsPending(packetId: string): Promise<void> {
  await ignoreStorageErrors(durableStore.set(getStorageKey(packetId), 'true'));
}

/**
 * Removes the mark of a claim. Call this when the chat has the result, or when it is certain that
 * the claim has failed.
 */
export const removePendingClaimMark = (packetId: string): void =>
  void ignoreStorageErrors(durableStore.remove(getStorageKey(packetId)));
