/**
 * Use this store instead of `keyValueStore` for values that must survive a browser crash. When
 * `set` or `remove` resolves, the change is on the disk, except in browsers without IndexedDB.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * Keeps a copy of a value from the key-value store in a second store. A browser crash can revert
 * the original to an older value, but not the copy.
 */
export interface CrashSafeBackupStorage {
  /**
   * Resolves to undefined if the key-value store is up to date. A `value` of null means that the
   * value was removed. After restoring the value, call `writeCopy`. Otherwise, the copy still
   * counts as newer.
   */
  readNewerCopy(): Promise<{ readonly value: string | null } | undefined>;
  /**
   * Call this function after each change of the value in the key-value store. If the new value did
   * not fit into that store, set `isOriginalStored` to false. Resolves when the copy is on the
   * disk, or when the write has failed. Never rejects.
   */
  writeCopy(value: string | null, options?: { isOriginalStored?: boolean }): Promise<void>;
}
