/**
 * Stores values that must survive a crash, of any size. When `set` or `remove` resolves, the change is
 * on the disk. Browsers write their key-value store only some seconds later.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** A copy of a value in the key-value store. It is on the disk immediately. */
export interface CrashCopy {
  /**
   * Resolves to the copy if a crash has reverted the value to an older one, otherwise to undefined.
   * Null means that the value had been removed before the crash.
   */
  readNewer(): Promise<string | null | undefined>;
  /**
   * Updates the copy. Call this after each change of the value. Resolves when the copy is on the disk.
   * Never rejects.
   */
  write(value: string | null): Promise<void>;
}
