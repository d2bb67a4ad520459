/**
 * Stores values that must survive a crash: when `set` or `remove` resolves, the change is on the
 * disk. In the web version of the app, the key-value store does not guarantee this.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * Keeps a copy of a value from the key-value store in another storage. A browser crash can revert
 * the key-value store to an older value, but not this copy.
 */
export interface CrashSafeBackupStorage {
  /**
   * Resolves to the copy if it is newer than the original, for example because a crash has reverted
   * the key-value store. The `value` is null if the original had been removed. Resolves to
   * undefined if the original is up to date.
   *
   * After restoring the original, call `writeCopy`. Otherwise, the copy still counts as newer.
   */
  readNewerCopy(): Promise<{ readonly value: string | null } | undefined>;
  /**
   * Saves a copy of the original. Call this function after each change of the original, because a
   * browser crash can undo the change. Resolves when the copy is on the disk, and never rejects.
   */
  writeCopy(value: string | null): Promise<void>;
  /**
   * Saves a value for which the key-value store was too full, so that `readNewerCopy` returns it.
   * Resolves when the value is on the disk, and never rejects.
   */
  writeNewerCopy(value: string): Promise<void>;
}
