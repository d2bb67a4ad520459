/** A lock that only one browser tab can hold at a time. */
export interface TabLock {
  /**
   * Takes the lock if it is free. Resolves to whether this tab holds the lock. A tab that has lost the
   * lock to another tab does not get it back this way, otherwise the tabs would compete for it.
   */
  acquire(): Promise<boolean>;
  /** Takes the lock from the tab that holds it, and notifies that tab. */
  takeOver(): Promise<void>;
  isHeld(): boolean;
  /**
   * Calls the listener when this tab gets or loses the lock. Returns a function that removes the
   * listener.
   */
  subscribe(listener: () => void): () => void;
}
