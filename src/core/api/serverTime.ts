import type { AxiosResponse } from 'axios';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { isStorageUploadUrl } from './paths';
import type { ApiRequest } from './types';

/**
 * The response header with the server's time in milliseconds. The standard header `date` is exact
 * only to the second.
 */
const SERVER_TIME_HEADER = 'x-server-time';

const SERVER_TIME_DIFFERENCE_KEY = STORAGE_KEYS.SERVER_TIME_DIFFERENCE;
const DAY_MS = 86_400_000;

/**
 * Returns the stored difference between the server's clock and the device's clock. Ignores a
 * difference of a day or more: the device's date was wrong, and has probably been corrected since
 * then.
 */
function readStoredOffset(): number {
  const stored = Number(SyncStorage.getItem(SERVER_TIME_DIFFERENCE_KEY));
  return Math.abs(stored) < DAY_MS ? stored : 0;
}

/** How many milliseconds the server's clock is ahead of this device's clock. */
let offset = readStoredOffset();
let storedOffset = offset;
/** According to the responses so far, the exact value of `offset` is between these two values. */
let minOffset = -Infinity;
let maxOffset = Infinity;

/**
 * Use this time for messages and for clearing chats. If the clocks of two devices differ, clearing
 * a chat could otherwise hide newer messages from the other device.
 */
export const getServerTime = (): number => Date.now() + offset;

/**
 * Updates the estimate of the server's time from a response. The server has read its clock at some
 * time between the request and the response, so fast responses give a more exact estimate.
 */
export function updateServerClockOffset({ headers, config }: AxiosResponse): void {
  const { sentAt, url } = config as ApiRequest;
  const exactTime = Number(headers[SERVER_TIME_HEADER]);
  const serverTime = exactTime || Date.parse(String(headers.date));
  if (!serverTime || !sentAt || isStorageUploadUrl(url)) return;

  const precisionMs = exactTime ? 1 : 1000;
  const lower = serverTime - Date.now();
  const upper = serverTime + precisionMs - sentAt;
  // According to this response, the exact value of `offset` is between `lower` and `upper`. If
  // `lower` is greater than `upper`, the device's clock was changed during the request, so ignore
  // the response.
  if (lower > upper) return;
  // If these limits contradict those of earlier responses, the device's clock was changed in the
  // meantime. Then use only the new limits.
  const isClockChanged = lower > maxOffset || upper < minOffset;
  minOffset = isClockChanged ? lower : Math.max(minOffset, lower);
  maxOffset = isClockChanged ? upper : Math.min(maxOffset, upper);
  // Change `offset` only as far as the limits require, so that it stays 0 on a device with a
  // correct clock.
  setClockOffset(Math.min(Math.max(offset, minOffset), maxOffset));
}

function setClockOffset(newOffset: number): void {
  offset = newOffset;
  // Do not store small changes: writing is slow, and a rough value is enough for the next start.
  if (Math.abs(newOffset - storedOffset) < 1000) return;
  storedOffset = newOffset;
  try {
    SyncStorage.setItem(SERVER_TIME_DIFFERENCE_KEY, String(newOffset));
  } catch {
    // The storage is full. Ignore this, because the first response after the next start provides
    // the offset again.
  }
}
