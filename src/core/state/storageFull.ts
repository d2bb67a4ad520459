let isFull = false;
/** Shows the warning. Set at start-up by `onStorageFull`. */
let showWarning: (() => void) | undefined;

/**
 * Fields that the next message in the chat overwrites, so it does no harm if a crash reverts their
 * last change.
 */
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
