import { STORAGE_KEYS, SyncStorage } from '@/core/state';

/** The storage keys whose values a backup file contains, in the order of the file. */
export const BACKUP_STORAGE_KEYS = [STORAGE_KEYS.MOMENTS, STORAGE_KEYS.USER_ID] as const;

export type BackupData = Partial<Record<(typeof BACKUP_STORAGE_KEYS)[number], string>>;

const collectBackupData = (getValue: (key: string) => unknown): BackupData => {
  const values = BACKUP_STORAGE_KEYS.map((key) => [key, getValue(key)]);
  return Object.fromEntries(values.filter(([, value]) => typeof value === 'string')) as BackupData;
};

/** Returns the known fields of a parsed backup file. Values that are not strings are left out. */
export function selectBackupData(data: unknown): BackupData {
  const fields = Object(data) as Record<string, unknown>;
  return collectBackupData((key) => fields[key]);
}

/** Reads the data for a new backup from the storage. Missing values are left out. */
export const readBackupData = (): BackupData => collectBackupData(SyncStorage.getItem);
