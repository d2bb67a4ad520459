import { format } from 'date-fns/format';
import { readStoredJson } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';
import { SyncStorage } from './syncStorage';

/** How often roles have written first on one day. */
export interface BackgroundMessageCount {
  count: number;
  /** "YYYY-MM-DD", by the device's calendar. */
  date: string;
}

const KEY = STORAGE_KEYS.BACKGROUND_MESSAGE_COUNT;

const getToday = (): string => format(Date.now(), 'yyyy-MM-dd');

const store = (count: number): void =>
  SyncStorage.setItem(
    KEY,
    JSON.stringify({ count, date: getToday() } satisfies BackgroundMessageCount),
  );

export function getTodayBackgroundCount(): number {
  const stored = readStoredJson<BackgroundMessageCount | null>(KEY, null);
  return stored?.date === getToday() ? stored.count : 0;
}

export const incrementTodayBackgroundCount = (added = 1): void =>
  store(getTodayBackgroundCount() + added);

export const resetTodayBackgroundCount = (): void => store(0);
