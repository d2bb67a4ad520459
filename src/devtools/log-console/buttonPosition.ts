import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** The position of the button's upper left corner in the window. */
export interface Position {
  x: number;
  y: number;
}

export interface Size {
  width: number;
  height: number;
}

const RIGHT_MARGIN = 16;
const BOTTOM_MARGIN = 24;

const clamp = (value: number, max: number): number =>
  Math.min(Math.max(0, value), Math.max(0, max));

/** Returns the nearest position at which the whole button is visible. */
export const keepInWindow = ({ x, y }: Position, window: Size, button: Size): Position => ({
  x: clamp(x, window.width - button.width),
  y: clamp(y, window.height - button.height),
});

/** Returns the initial position, at the lower right. */
export function getDefaultPosition(window: Size, button: Size): Position {
  const x = window.width - RIGHT_MARGIN - button.width;
  const y = window.height - BOTTOM_MARGIN - button.height;
  return keepInWindow({ x, y }, window, button);
}

/** Returns the position that the user has chosen, or undefined. */
export function readButtonPosition(): Position | undefined {
  const stored = readStoredJson<Partial<Position> | null>(STORAGE_KEYS.LOGGER_FAB_POSITION, null);
  return typeof stored?.x === 'number' && typeof stored.y === 'number'
    ? { x: stored.x, y: stored.y }
    : undefined;
}

export function storeButtonPosition(position: Position): void {
  try {
    SyncStorage.setItem(STORAGE_KEYS.LOGGER_FAB_POSITION, JSON.stringify(position));
  } catch {
    // Ignore errors: after a restart, the button is only back at its initial position.
  }
}
