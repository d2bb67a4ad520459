let isFull = false;
let tellUser: (() => void) | undefined;

/** For whoever has found no room: the user is told, once. */
export function noteStorageFull(): void {
  if (!isFull) tellUser?.();
  isFull = true;
}

/** Names what tells the user. Start-up does; it may already have something to tell. */
export function onStorageFull(tell: () => void): void {
  tellUser = tell;
  if (isFull) tell();
}
