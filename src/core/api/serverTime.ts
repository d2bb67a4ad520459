import type { AxiosResponse } from 'axios';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { isStorageUpload } from './paths';
import type { ApiRequest } from './types';

/** The server's time in milliseconds. The standard header `date` is exact only to the second. */
const SERVER_TIME_HEADER = 'x-server-time';

const STORAGE_KEY = STORAGE_KEYS.SERVER_TIME_DIFFERENCE;
const DAY_MS = 86_400_000;

/** Ignores a stored offset of a day or more: users soon correct a clock that is so wrong. */
function readStoredOffset(): number {
  const stored = Number(SyncStorage.getItem(STORAGE_KEY));
  return Math.abs(stored) < DAY_MS ? stored : 0;
}

/** How many milliseconds the server's clock is ahead of this device's clock. */
let offset = readStoredOffset();
let storedOffset = offset;
/** The bounds of the true offset, according to all responses so far. */
let minOffset = -Infinity;
let maxOffset = Infinity;

/**
 * Returns the current time by the server's clock. Messages and clears of a chat are ordered by it:
 * with the devices' own clocks, a clear on one device could hide newer messages of another.
 */
export const getServerTime = (): number => Date.now() + offset;

/**
 * Updates the server time from a response. The server read its clock between the request and the
 * response, so the fastest responses narrow the bounds of the offset most.
 */
export function updateServerTime({ headers, config }: AxiosResponse): void {
  const { sentAt, url } = config as ApiRequest;
  const exactTime = Number(headers[SERVER_TIME_HEADER]);
  const serverTime = exactTime || Date.parse(String(headers.date));
  if (!serverTime || !sentAt || isStorageUpload(url)) return;

  const precisionMs = exactTime ? 1 : 1000;
  const lower = serverTime - Date.now();
  const upper = serverTime + precisionMs - sentAt;
  // The device's clock was changed while the request was in flight.
  if (lower > upper) return;
  // The device's clock was changed since the last response, so earlier bounds are wrong.
  const isClockChanged = lower > maxOffset || upper < minOffset;
  minOffset = isClockChanged ? lower : Math.max(minOffset, lower);
  maxOffset = isClockChanged ? upper : Math.min(maxOffset, upper);
  // Within the bounds, the offset stays as it is, so that a correct clock keeps the offset 0.
  setOffset(Math.min(Math.max(offset, minOffset), maxOffset));
}

function setOffset(newOffset: number): void {
  offset = newOffset;
  // Writing is slow, and the next start needs no more than a rough value.
  if (Math.abs(newOffset - storedOffset) < 1000) return;
  storedOffset = newOffset;
  try {
    SyncStorage.setItem(STORAGE_KEY, String(newOffset));
  } catch {
    // The storage is full. The first response after the next start gives the offset again.
  }
}
