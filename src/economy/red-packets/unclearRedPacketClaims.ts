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
 * Users can then still claim red packets.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

/**
 * Whether this device has sent a claim whose result is unknown. Never rejects: also false if the
 * storage fails or is too slow.
 */
export async function hasUnconfirmedClaim(packetId: string): Promise<boolean> {
  const mark = await ignoreStorageErrors(durableStore.get(getStorageKey(packetId)));
  return !!mark;
}

/**
 * Marks a claim as unconfirmed. Call this before sending the claim. If the response is lost, the
 * mark shows that the server may already have paid out the money. Never rejects.
 */
export async function markClaimAsUnconfirmed(packetId: string): Promise<void> {
  await ignoreStorageErrors(durableStore.set(getStorageKey(packetId), 'true'));
}

/**
 * Removes the mark that `markClaimAsUnconfirmed` has set. Call this when the chat contains the
 * result of the claim, or when the claim has definitely failed. Never rejects.
 */
export const clearUnconfirmedClaim = (packetId: string): void =>
  void ignoreStorageErrors(durableStore.remove(getStorageKey(packetId)));
