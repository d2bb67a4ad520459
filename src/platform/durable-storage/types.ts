/**
 * For the few things that must outlive a crash, however large they are. What `set` and `remove`
 * have resolved for is on the disk; a browser writes its key-value store some seconds later.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** Follows a value of the key-value store, and is on the disk at once. */
export interface CrashCopy {
  /**
   * The copy, if a crash has taken the value back to an older one: null when the newer one says that
   * there is no value any more. Otherwise undefined.
   */
  readNewer(): Promise<string | null | undefined>;
  /** Called after each change of the value. Resolves when the copy is on the disk; never rejects. */
  write(value: string | null): Promise<void>;
}
