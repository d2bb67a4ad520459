/**
 * For the few things that must outlive a crash, however large they are. What `set` and `remove`
 * have resolved for is on the disk; a browser writes its key-value store some seconds later.
 */
export interface DurableStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
