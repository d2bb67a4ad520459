import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** The upper left corner of the button, from that of the window. */
export interface Place {
  x: number;
  y: number;
}

export interface Size {
  width: number;
  height: number;
}

const RIGHT = 16;
const BOTTOM = 24;

const within = (value: number, most: number): number =>
  Math.min(Math.max(0, value), Math.max(0, most));

/** The nearest place at which the whole button is in the window. */
export const clampPlace = ({ x, y }: Place, window: Size, button: Size): Place => ({
  x: within(x, window.width - button.width),
  y: within(y, window.height - button.height),
});

/** Where the button is until somebody moves it. */
export const getCorner = (window: Size, button: Size): Place =>
  clampPlace(
    { x: window.width - RIGHT - button.width, y: window.height - BOTTOM - button.height },
    window,
    button,
  );

/** Where the button was left, if that is known. */
export function readPlace(): Place | undefined {
  const stored = readStoredJson<Partial<Place> | null>(STORAGE_KEYS.LOGGER_FAB_POSITION, null);
  return typeof stored?.x === 'number' && typeof stored.y === 'number'
    ? { x: stored.x, y: stored.y }
    : undefined;
}

export function storePlace(place: Place): void {
  try {
    SyncStorage.setItem(STORAGE_KEYS.LOGGER_FAB_POSITION, JSON.stringify(place));
  } catch {
    // It stays there until the next start.
  }
}
