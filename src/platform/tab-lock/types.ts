/** A lock that only one browser tab can hold at a time. */
export interface LockBetweenBrowserTabs {
  /**
   * Takes the lock if the lock is free, and resolves to whether this tab has the lock now. Never
   * takes the lock back from a tab that has called `takeOver`, because the tabs would otherwise
   * compete for the lock.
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
