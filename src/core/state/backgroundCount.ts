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

/** Written out here, because a library for dates would come with the first page. */
function getToday(): string {
  const now = new Date();
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${now.getFullYear()}-${twoDigits(now.getMonth() + 1)}-${twoDigits(now.getDate())}`;
}

const store = (count: number): void =>
  SyncStorage.note(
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
