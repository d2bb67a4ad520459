import type { StorageChange } from './types';

export { keyValueStore, storageAccess } from './store';
export type { KeyValueStore, StorageChange } from './types';

/**
 * Calls the listener for each value that another tab has changed. Returns a function that removes
 * the listener.
 */
export function onStorageChangeInOtherTab(listener: (change: StorageChange) => void): () => void {
  const onStorage = ({ key, oldValue, newValue }: StorageEvent) => {
    if (key !== null) listener({ key, oldValue, newValue });
  };
  window.addEventListener('storage', onStorage);
  return () => window.removeEventListener('storage', onStorage);
}
