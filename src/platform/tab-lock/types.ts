/** A lock that only one browser tab can hold at a time. */
export interface TabLock {
  /**
   * Takes the lock if no other tab holds it. Resolves to whether this tab holds the lock. If the
   * lock was taken from this tab before, it does not get the lock back, because the tabs would
   * otherwise compete for it.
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
