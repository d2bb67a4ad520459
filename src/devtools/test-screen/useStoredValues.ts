import { useState } from 'react';
import { API_STORAGES } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/persistedAtom';
import { toast } from '@/platform/toast';
import { getAllStorageValues } from '@/session';

export interface StoredValue {
  key: string;
  value: string;
}

const SECRET_KEYS: readonly string[] = [API_STORAGES.ACCESS_TOKEN, API_STORAGES.REFRESH_TOKEN];

/** Tokens are masked, because they give full access to the account. */
export const isSecret = ({ key }: StoredValue): boolean => SECRET_KEYS.includes(key);

/** Whether the value contains chats of earlier versions, or moments. */
export const isHistory = ({ key }: StoredValue): boolean =>
  key.startsWith('chat:') || key === STORAGE_KEYS.MOMENTS;

/**
 * Returns all values in the key-value store, and functions to change them while the app is running.
 */
export function useStoredValues() {
  const [values, setValues] = useState(getAllStorageValues);
  const read = () => setValues(getAllStorageValues());
  /** Changes a stored value. If that fails, shows an error and keeps the old value. */
  const change = (key: string, write: () => void) => {
    try {
      write();
    } catch (error) {
      logger.error('[Devtools] A stored value stays:', error);
      toast.error('儲存失敗');
    }
    // Running screens use the value in the atom, so load the stored value there.
    reloadPersistedAtom(key);
    read();
  };
  return {
    values,
    read,
    store: ({ key, value }: StoredValue) => change(key, () => SyncStorage.setItem(key, value)),
    remove: ({ key }: StoredValue) => change(key, () => SyncStorage.removeItem(key)),
  };
}

export type StoredValues = ReturnType<typeof useStoredValues>;
