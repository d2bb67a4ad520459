import { useState } from 'react';
import { API_STORAGES } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import { toast } from '@/platform/toast';
import { getAllStorageValues } from '@/session';
import { notifyTestCasesChanged } from '../prompt-evaluation/cases/storedCases';

export interface EditableStorageEntry {
  key: string;
  value: string;
}

const STORAGE_KEYS_OF_SECRET_VALUES: readonly string[] = [
  API_STORAGES.ACCESS_TOKEN,
  API_STORAGES.REFRESH_TOKEN,
];

/** Whether to mask the value: tokens give full access to the account. */
export const isSecretEntry = ({ key }: EditableStorageEntry): boolean =>
  STORAGE_KEYS_OF_SECRET_VALUES.includes(key);

/**
 * Whether the entry contains the moments (posts) or a chat. Only earlier app versions stored chats
 * here.
 */
export const isUserContentEntry = ({ key }: EditableStorageEntry): boolean =>
  key.startsWith('chat:') || key === STORAGE_KEYS.MOMENTS;

/**
 * Returns all values in the key-value storage, and functions that change them. The app uses the
 * changed values immediately, without a restart.
 */
export function useEditableStorageEntries() {
  const [values, setValues] = useState(getAllStorageValues);
  const read = () => setValues(getAllStorageValues());
  /**
   * Runs `write`, which changes the stored value of `key`. Then updates all components that show
   * the value. If `write` fails, shows an error and keeps the old value.
   */
  const change = (key: string, write: () => void) => {
    try {
      write();
    } catch (error) {
      logger.error('[Devtools] A stored value stays:', error);
      toast.error('儲存失敗');
    }
    // Screens read the value from an atom, so update the atom from the storage.
    reloadPersistedAtom(key);
    // The prompt evaluation screens read their test cases directly from the storage, not from an
    // atom, so notify them separately.
    if (key === STORAGE_KEYS.PROMPT_EVALUATION_CASES) notifyTestCasesChanged();
    read();
  };
  return {
    values,
    read,
    store: ({ key, value }: EditableStorageEntry) =>
      change(key, () => SyncStorage.setItem(key, value)),
    remove: ({ key }: EditableStorageEntry) => change(key, () => SyncStorage.removeItem(key)),
  };
}

export type EditableStorageEntries = ReturnType<typeof useEditableStorageEntries>;
