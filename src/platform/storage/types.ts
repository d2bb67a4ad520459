export interface KeyValueStore {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  getAllKeys(): string[];
}

/** A change that another tab has made to a value. Null means that there is no value. */
export interface StorageChange {
  key: string;
  oldValue: string | null;
  newValue: string | null;
}
