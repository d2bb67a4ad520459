import { AppState } from 'react-native';
import { keyValueStore } from '@/platform/storage';
import { notifyStorageFull } from './storageFull';

/*
 * A changed value is first pending, and stored after a delay. Until then, it is in `pendingValues`.
 * If the storage is full, the value stays there until a later attempt succeeds.
 */

/**
 * The delay before changes are written to the storage, in milliseconds. While a role replies, its
 * data changes several times, and all these changes are written together. A crash can lose them.
 */
const WRITE_DELAY_MS = 10_000;

/**
 * The values that are not stored yet, by storage key. They wait for the next scheduled write, or
 * for space in the storage.
 */
const pendingValues = new Map<string, unknown>();
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Stores a value immediately. If the storage is full, returns false, warns the user and keeps the
 * value in memory, so that the next call of `flushPendingWrites` tries again.
 */
export function writeToStorageNow(key: string, value: unknown): boolean {
  const text = JSON.stringify(value);
  try {
    keyValueStore.setItem(key, text);
    pendingValues.delete(key);
    return true;
  } catch {
    pendingValues.set(key, value);
    notifyStorageFull();
    return false;
  }
}

/**
 * Stores a value after a delay. If a newer value of the same key arrives before that, stores only
 * the newer value.
 */
export function scheduleStorageWrite(key: string, value: unknown): void {
  // If the app is in the background, store the value immediately, because the system can end the
  // app at any time.
  if (AppState.currentState === 'background') {
    writeToStorageNow(key, value);
    return;
  }
  pendingValues.set(key, value);
  timer ??= setTimeout(flushPendingWrites, WRITE_DELAY_MS);
}

/**
 * Stores all pending values. Call this before the app restarts or another tab reads the storage.
 */
export function flushPendingWrites(): void {
  clearTimeout(timer);
  timer = undefined;
  pendingValues.forEach((value, key) => writeToStorageNow(key, value));
}

/** Returns the newest text of a key, even if it is not stored yet. */
export const readPendingOrStoredText = (key: string): string | null =>
  pendingValues.has(key) ? JSON.stringify(pendingValues.get(key)) : keyValueStore.getItem(key);

/**
 * Drops the pending value of a key. Call this when replacing or removing the stored text directly,
 * bypassing this module. Otherwise, the pending value would later overwrite that change.
 */
export function discardPendingWrite(key: string): void {
  pendingValues.delete(key);
}

// Store pending values when the user leaves the app, because the system can then terminate the app
// at any time.
AppState.addEventListener('change', (state) => {
  if (state !== 'active') flushPendingWrites();
});
