import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** The position of the button's upper left corner in the window. */
export interface ButtonPosition {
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

/** Moves a position into the window, so that the whole button is visible. */
export const clampButtonPositionToWindow = (
  { x, y }: ButtonPosition,
  window: Size,
  button: Size,
): ButtonPosition => ({
  x: clamp(x, window.width - button.width),
  y: clamp(y, window.height - button.height),
});

export function getDefaultButtonPosition(window: Size, button: Size): ButtonPosition {
  const x = window.width - RIGHT_MARGIN - button.width;
  const y = window.height - BOTTOM_MARGIN - button.height;
  return clampButtonPositionToWindow({ x, y }, window, button);
}

/**
 * Returns the stored position of the button. Returns undefined if the user has never dragged the
 * button.
 */
export function readButtonPosition(): ButtonPosition | undefined {
  const stored = readStoredJson<Partial<ButtonPosition> | null>(
    STORAGE_KEYS.LOGGER_FAB_POSITION,
    null,
  );
  return typeof stored?.x === 'number' && typeof stored.y === 'number'
    ? { x: stored.x, y: stored.y }
    : undefined;
}

export function storeButtonPosition(position: ButtonPosition): void {
  try {
    SyncStorage.setItem(STORAGE_KEYS.LOGGER_FAB_POSITION, JSON.stringify(position));
  } catch {
    // Ignore errors: the only effect is that the button returns to its initial position after a
    // restart.
  }
}
