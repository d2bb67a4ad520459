/**
 * Stores values of any size that must survive a crash. When `set` or `remove` resolves, the change
 * is on the disk. The key-value store does not guarantee this, because browsers write it to the
 * disk only some seconds later.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * A second copy of a value in the key-value store. A browser crash can revert the key-value store
 * to an older value, but not this copy.
 */
export interface CrashBackupStorage {
  /**
   * Resolves to undefined if the key-value store is up to date. If a crash has reverted the store,
   * resolves to the lost value, or to null if the value had been removed.
   */
  readNewer(): Promise<string | null | undefined>;
  /**
   * Saves a second copy of `value`, so call this function after each change of the original, which
   * a browser crash can undo. Resolves when the copy is on the disk, and never rejects.
   */
  write(value: string | null): Promise<void>;
}
