import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { replaceLocalMoments } from './backupData';
import {
  deleteCloudSyncRecord,
  findMomentsUploadTime,
  toAccountStorageKey,
} from './cloudSyncRecord';

/**
 * The moments of an account that has signed out. They stay on the device until the account signs in
 * again.
 */
export interface LocalMomentsBackup {
  version: 1;
  userId: string;
  savedAt: number;
  /** The moments (posts in the feed) as JSON. */
  moments: string;
}

const INVALID_BACKUP_MESSAGE = 'Invalid local moments backup';

const toStorageKey = (userId: string): string =>
  toAccountStorageKey(STORAGE_KEYS.MOMENTS_ACCOUNT_BACKUP_PREFIX, userId);

function parseMoments(text: string): MomentItem[] {
  const moments: unknown = JSON.parse(text);
  if (!Array.isArray(moments)) throw new Error(INVALID_BACKUP_MESSAGE);
  return moments as MomentItem[];
}

function isBackupOf(userId: string, value: unknown): value is LocalMomentsBackup {
  const backup = Object(value) as Partial<LocalMomentsBackup>;
  return backup.version === 1 && backup.userId === userId && typeof backup.moments === 'string';
}

/**
 * Returns a backup of the signed-in account's moments. Returns undefined if the account has no
 * moments or the stored backup is up to date.
 */
function createMomentsBackup(): LocalMomentsBackup | undefined {
  const moments = SyncStorage.getItem(STORAGE_KEYS.MOMENTS);
  if (!moments) return undefined;
  const count = parseMoments(moments).length;

  const userId = getUserId();
  if (!userId) {
    if (count > 0) throw new Error('Cannot preserve moments without an owner');
    return undefined;
  }
  const storedBackup = tryParse(SyncStorage.getItem(toStorageKey(userId)) ?? '');
  // If the stored backup already has the same moments, keep that backup. A new one would have a
  // later `savedAt`, and would look newer than the backups in the cloud.
  if (isBackupOf(userId, storedBackup) && storedBackup.moments === moments) return undefined;
  const savedAt = findMomentsUploadTime(userId, moments) ?? Date.now();
  return { version: 1, userId, savedAt, moments };
}

const writeMomentsBackup = (backup: LocalMomentsBackup): void =>
  SyncStorage.setItem(toStorageKey(backup.userId), JSON.stringify(backup));

/**
 * Saves a copy of the signed-in account's moments (posts in the feed), which stays on the device
 * after a sign-out. Throws if the copy cannot be saved.
 */
export function saveLocalMomentsBackup(): void {
  const backup = createMomentsBackup();
  if (backup) writeMomentsBackup(backup);
}

/** Logs a failure without its message, which may contain parts of the moments. */
const logBackupFailure = (error: unknown): void =>
  logger.error('本地动态备份失败:', (error as Error).name);

/**
 * If the storage is full, returns the backup. The caller must then free space and call
 * `retrySavingMomentsBackup`. Never throws, because an error would prevent the sign-out.
 */
export function saveMomentsAndReturnBackupIfFailed(): LocalMomentsBackup | undefined {
  let backup: LocalMomentsBackup | undefined;
  try {
    backup = createMomentsBackup();
    if (backup) writeMomentsBackup(backup);
    return undefined;
  } catch (error) {
    logBackupFailure(error);
    return backup;
  }
}

/**
 * Tries again to save a backup that did not fit into the storage. Never throws: a failure is only
 * logged, and the moments are lost.
 */
export function retrySavingMomentsBackup(backup: LocalMomentsBackup): void {
  try {
    writeMomentsBackup(backup);
  } catch (error) {
    logBackupFailure(error);
  }
}

/**
 * Restores the moments that were kept when the account signed out. Returns false if no moments were
 * kept. Throws if the backup is corrupt or another account is signed in.
 */
export function restoreLocalMomentsBackup(userId: string): false | { savedAt: number } {
  if (!userId || userId !== getUserId()) {
    throw new AbortedError('Account changed during local moments restore');
  }
  saveLocalMomentsBackup();
  const text = SyncStorage.getItem(toStorageKey(userId));
  if (!text) return false;

  const backup: unknown = JSON.parse(text);
  if (!isBackupOf(userId, backup)) throw new Error(INVALID_BACKUP_MESSAGE);
  replaceLocalMoments({ moments: parseMoments(backup.moments), momentsJson: backup.moments });
  return { savedAt: Number.isFinite(backup.savedAt) ? backup.savedAt : 0 };
}

export function deleteLocalMomentsBackup(): void {
  const userId = getUserId();
  if (!userId) return;
  SyncStorage.removeItem(toStorageKey(userId));
  deleteCloudSyncRecord(userId);
}
