/** A thing that only one tab of the browser may use at a time. */
export interface TabLock {
  /**
   * Whether this tab holds the lock, after trying to get it when it is free. A tab that lost the
   * lock does not get it back by this, or the two would take it from each other for ever.
   */
  acquire(): Promise<boolean>;
  /** Takes the lock from the tab that holds it, which is told. */
  takeOver(): Promise<void>;
  isHeld(): boolean;
  /** Calls the listener when this tab gets the lock or loses it. The result stops that. */
  subscribe(listener: () => void): () => void;
}
