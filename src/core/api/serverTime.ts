import type { AxiosResponse } from 'axios';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { isStorageUpload } from './paths';
import type { ApiRequest } from './types';

/** In milliseconds. Every answer also has its `date`, which knows only seconds. */
const HEADER = 'x-server-time';

const KEY = STORAGE_KEYS.SERVER_TIME_DIFFERENCE;
const DAY_MS = 86_400_000;

/** A clock that was wrong by days is soon put right, so that the next start knows nothing of it. */
function readDifference(): number {
  const stored = Number(SyncStorage.getItem(KEY));
  return Math.abs(stored) < DAY_MS ? stored : 0;
}

/** By how many milliseconds the server's clock is ahead of this device's. */
let difference = readDifference();
let storedDifference = difference;
/** Between these the difference lies, by all that the answers have shown. */
let least = -Infinity;
let most = Infinity;

/**
 * The time by which messages and clears of a chat are ordered. The clocks of a user's devices may
 * differ by minutes, and a clear on one would hide what was written after it on another.
 */
export const getServerTime = (): number => Date.now() + difference;

/**
 * The server has told its time somewhere between the request and the answer, so that the quickest
 * answers narrow the difference most. One that contradicts them tells of a clock that was changed.
 */
export function learnServerTime({ headers, config }: AxiosResponse): void {
  const { sentAt, url } = config as ApiRequest;
  const exact = Number(headers[HEADER]);
  const time = exact || Date.parse(String(headers.date));
  if (!time || !sentAt || isStorageUpload(url)) return;
  const lower = time - Date.now();
  const upper = time + (exact ? 1 : 1000) - sentAt;
  if (lower > upper) return;
  const isContradiction = lower > most || upper < least;
  least = isContradiction ? lower : Math.max(least, lower);
  most = isContradiction ? upper : Math.min(most, upper);
  // A clock that may be right counts as right.
  setDifference(Math.min(Math.max(difference, least), most));
}

function setDifference(next: number): void {
  difference = next;
  // Each write costs, and a second more or less tells the next start nothing.
  if (Math.abs(next - storedDifference) < 1000) return;
  storedDifference = next;
  try {
    SyncStorage.setItem(KEY, String(next));
  } catch {
    // Without room the next start learns it from its first answer.
  }
}
