/** A lock that only one browser tab can hold at a time. */
export interface TabLock {
  /**
   * Takes the lock if no other tab holds it, and resolves to whether this tab has the lock now.
   * After another tab has taken over the lock, only `takeOver` can get it back, because the tabs
   * would otherwise compete for it.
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
