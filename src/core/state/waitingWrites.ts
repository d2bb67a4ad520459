import { AppState } from 'react-native';
import { keyValueStore } from '@/platform/storage';
import { noteStorageFull } from './storageFull';

/**
 * Most replies are over by then. So much a crash can take back; a browser does not bring it to the
 * disk any sooner.
 */
const MOMENT_MS = 10_000;

/** By key, the newest value that is not stored yet: its time has not come, or there was no room. */
const waiting = new Map<string, unknown>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** The app goes on with a value that finds no room; only a restart finds the one before it. */
export function writeNow(key: string, value: unknown): void {
  try {
    keyValueStore.setItem(key, JSON.stringify(value));
    waiting.delete(key);
  } catch {
    waiting.set(key, value);
    noteStorageFull();
  }
}

/** Writes only the last of a moment's values. A hidden app may end without a word. */
export function writeSoon(key: string, value: unknown): void {
  if (AppState.currentState === 'background') return writeNow(key, value);
  waiting.set(key, value);
  timer ??= setTimeout(writeWaiting, MOMENT_MS);
}

/** For whoever ends this run of the app, or lets another one read what is stored. */
export function writeWaiting(): void {
  clearTimeout(timer);
  timer = undefined;
  waiting.forEach((value, key) => writeNow(key, value));
}

/** For whoever reads the stored text of a key: it is written now, or given when there is no room. */
export function readWaiting(key: string): string | undefined {
  if (waiting.has(key)) writeNow(key, waiting.get(key));
  return waiting.has(key) ? JSON.stringify(waiting.get(key)) : undefined;
}

/** Something else takes the place of what waits. */
export const forgetWaiting = (key: string): boolean => waiting.delete(key);

AppState.addEventListener('change', (state) => {
  if (state !== 'active') writeWaiting();
});
