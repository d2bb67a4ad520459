import { readStoredJson } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';
import { SyncStorage } from './syncStorage';

/**
 * The number of messages that the roles (AI characters) have sent on one day without being asked.
 */
export interface BackgroundMessageCount {
  count: number;
  /** "YYYY-MM-DD" in the device's time zone. */
  date: string;
}

const PROACTIVE_MESSAGE_COUNT_KEY = STORAGE_KEYS.BACKGROUND_MESSAGE_COUNT;

/** Formats the date without a library, which would slow down the first load in browsers. */
function formatToday(): string {
  const now = new Date();
  const toTwoDigits = (value: number) => String(value).padStart(2, '0');
  return `${now.getFullYear()}-${toTwoDigits(now.getMonth() + 1)}-${toTwoDigits(now.getDate())}`;
}

function storeProactiveMessageCount(count: number): void {
  const today: BackgroundMessageCount = { count, date: formatToday() };
  SyncStorage.trySetItem(PROACTIVE_MESSAGE_COUNT_KEY, JSON.stringify(today));
}

export function getTodayBackgroundCount(): number {
  const stored = readStoredJson<BackgroundMessageCount | null>(PROACTIVE_MESSAGE_COUNT_KEY, null);
  return stored?.date === formatToday() ? stored.count : 0;
}

export const incrementTodayBackgroundCount = (increment = 1): void =>
  storeProactiveMessageCount(getTodayBackgroundCount() + increment);

export const resetTodayBackgroundCount = (): void => storeProactiveMessageCount(0);
