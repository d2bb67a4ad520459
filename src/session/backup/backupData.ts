import { atomStore, momentsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';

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

/** The moments (posts in the feed) of a backup. */
export interface BackupMoments {
  moments: MomentItem[];
  /** The text from which `moments` was parsed. */
  momentsJson: string;
}

/** Replaces the moments on this device with those of a backup. */
export function replaceLocalMoments({ moments, momentsJson }: BackupMoments): void {
  atomStore.set(momentsAtom, moments);
  // Setting the atom also stores the moments, but their JSON may differ slightly from the backup's.
  // The difference would later count as a change by the user, so store exactly the backup's JSON.
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, momentsJson);
}
