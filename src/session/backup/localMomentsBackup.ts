import { apiClient } from '@/core/api';
import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';

/** The moments of an account that signed out; they wait on the device for its next sign-in. */
export interface LocalMomentsBackup {
  version: 1;
  userId: string;
  savedAt: number;
  /** The stored text of the list. */
  moments: string;
}

const INVALID = 'Invalid local moments backup';

const keyOf = (userId: string): string =>
  `${STORAGE_KEYS.MOMENTS_ACCOUNT_BACKUP_PREFIX}${apiClient.getEnv()}:${encodeURIComponent(userId)}`;

function parseMoments(text: string): MomentItem[] {
  const moments: unknown = JSON.parse(text);
  if (!Array.isArray(moments)) throw new Error(INVALID);
  return moments as MomentItem[];
}

function isBackupOf(userId: string, value: unknown): value is LocalMomentsBackup {
  const backup = Object(value) as Partial<LocalMomentsBackup>;
  return backup.version === 1 && backup.userId === userId && typeof backup.moments === 'string';
}

/** Copies the signed-in account's moments to where a sign-out leaves them alone. */
export function saveLocalMomentsBackup(): void {
  const moments = SyncStorage.getItem(STORAGE_KEYS.MOMENTS);
  if (!moments) return;
  const count = parseMoments(moments).length;

  const userId = getUserId();
  if (!userId) {
    if (count > 0) throw new Error('Cannot preserve moments without an owner');
    return;
  }
  const earlier = tryParse(SyncStorage.getItem(keyOf(userId)) ?? '');
  // A cloud backup is weighed against the time of the last change, which must not move on.
  if (isBackupOf(userId, earlier) && earlier.moments === moments) return;
  const backup: LocalMomentsBackup = { version: 1, userId, savedAt: Date.now(), moments };
  SyncStorage.setItem(keyOf(userId), JSON.stringify(backup));
}

/** Brings the account's moments back; false when none were kept. */
export function restoreLocalMomentsBackup(userId: string): false | { savedAt: number } {
  if (!userId || userId !== getUserId()) {
    throw new Error('Account changed during local moments restore');
  }
  saveLocalMomentsBackup();
  const text = SyncStorage.getItem(keyOf(userId));
  if (!text) return false;

  const backup: unknown = JSON.parse(text);
  if (!isBackupOf(userId, backup)) throw new Error(INVALID);
  store.set(momentsAtom, parseMoments(backup.moments));
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, backup.moments);
  return { savedAt: Number.isFinite(backup.savedAt) ? backup.savedAt : 0 };
}

export function deleteLocalMomentsBackup(): void {
  const userId = getUserId();
  if (userId) SyncStorage.removeItem(keyOf(userId));
}
