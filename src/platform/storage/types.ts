export interface KeyValueStore {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  getAllKeys(): string[];
}

/** A change of a value by another tab. Null means that there is no value. */
export interface StorageChange {
  key: string;
  oldValue: string | null;
  newValue: string | null;
}
