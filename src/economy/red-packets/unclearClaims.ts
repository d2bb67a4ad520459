import { waitWithTimeout } from '@/core/api';
import { durableStore } from '@/platform/durable-storage';

/*
 * If the response to a claim is lost, nobody knows whether the red packet was paid out. The app
 * then needs to know later that the claim came from this device. So each claim stores a mark before
 * its request. The mark is on the disk, because the app may end before the response arrives.
 */

const getStorageKey = (packetId: string): string => `unclear_red_packet:${packetId}`;

/**
 * Limits the time to wait for the storage, and ignores its errors, because a claim must also work
 * if the disk is full.
 */
const ignoreStorageErrors = <Result>(work: Promise<Result>): Promise<Result | undefined> =>
  waitWithTimeout(work).catch(() => undefined);

/**
 * Marks the result of a claim as unknown. Call this before sending the claim. Resolves to true if
 * the result of an earlier claim of this red packet on this device is still unknown. Never rejects.
 */
export async function markClaimAsUnclear(packetId: string): Promise<boolean> {
  const key = getStorageKey(packetId);
  const mark = await ignoreStorageErrors(durableStore.get(key));
  if (mark) return true;
  await ignoreStorageErrors(durableStore.set(key, 'true'));
  return false;
}

/**
 * Removes the mark that `markClaimAsUnclear` has stored. Call this when the chat has the result, or
 * when the claim has certainly failed.
 */
export const deleteUnclearClaimMark = (packetId: string): void =>
  void ignoreStorageErrors(durableStore.remove(getStorageKey(packetId)));
