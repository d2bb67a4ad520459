let isFull = false;
/**
 * Warns the user that the storage is full. The app passes this function to `onStorageFull` at
 * startup.
 */
let showWarning: (() => void) | undefined;

/**
 * Records that the storage is full, and warns the user the first time. Later calls show nothing
 * until the app restarts.
 */
export function notifyStorageFull(): void {
  if (!isFull) showWarning?.();
  isFull = true;
}

/**
 * Sets the function that warns the user that the storage is full. Calls the function immediately
 * if the storage is already full.
 */
export function onStorageFull(handler: () => void): void {
  showWarning = handler;
  if (isFull) handler();
}
