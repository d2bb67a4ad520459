import { STORAGE_KEYS } from '@/core/state';

/** The storage keys whose values a backup file contains, in the order of the file. */
export const BACKUP_STORAGE_KEYS = [STORAGE_KEYS.MOMENTS, STORAGE_KEYS.USER_ID] as const;

export type BackupData = Partial<Record<(typeof BACKUP_STORAGE_KEYS)[number], string>>;

/** Returns the known fields of a parsed backup file. Values that are not strings are left out. */
export function selectBackupData(data: unknown): BackupData {
  const fields = Object(data) as Record<string, unknown>;
  const texts = BACKUP_STORAGE_KEYS.map((key) => [key, fields[key]]);
  return Object.fromEntries(texts.filter(([, text]) => typeof text === 'string')) as BackupData;
}
