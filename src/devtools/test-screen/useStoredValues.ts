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

const SECRETS: readonly string[] = [API_STORAGES.ACCESS_TOKEN, API_STORAGES.REFRESH_TOKEN];

/** Whoever has a token is the user. */
export const isSecret = ({ key }: StoredValue): boolean => SECRETS.includes(key);

/** The chats of earlier versions, and the moments. */
export const isHistory = ({ key }: StoredValue): boolean =>
  key.startsWith('chat:') || key === STORAGE_KEYS.MOMENTS;

/** Everything in the key-value store, and ways to change it under the running app. */
export function useStoredValues() {
  const [values, setValues] = useState(getAllStorageValues);
  const read = () => setValues(getAllStorageValues());
  const change = (key: string, write: () => void) => {
    try {
      write();
    } catch (error) {
      logger.error('[Devtools] A stored value stays:', error);
      toast.error('儲存失敗');
    }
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
