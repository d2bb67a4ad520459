let isFull = false;
/** Shows the warning. Set at start-up by `onStorageFull`. */
let showWarning: (() => void) | undefined;

/** Shows the user that the storage is full, at most once until the app restarts. */
export function notifyStorageFull(): void {
  if (!isFull) showWarning?.();
  isFull = true;
}

/**
 * Sets the function that shows the warning. Calls it immediately if the storage is already full.
 */
export function onStorageFull(handler: () => void): void {
  showWarning = handler;
  if (isFull) handler();
}
