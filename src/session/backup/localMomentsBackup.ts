import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { accountKey, findCloudTime, forgetCloudCopy } from './cloudCopy';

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
  accountKey(STORAGE_KEYS.MOMENTS_ACCOUNT_BACKUP_PREFIX, userId);

function parseMoments(text: string): MomentItem[] {
  const moments: unknown = JSON.parse(text);
  if (!Array.isArray(moments)) throw new Error(INVALID);
  return moments as MomentItem[];
}

function isBackupOf(userId: string, value: unknown): value is LocalMomentsBackup {
  const backup = Object(value) as Partial<LocalMomentsBackup>;
  return backup.version === 1 && backup.userId === userId && typeof backup.moments === 'string';
}

/** A copy of the signed-in account's moments, unless there are none or it is kept already. */
function makeBackup(): LocalMomentsBackup | undefined {
  const moments = SyncStorage.getItem(STORAGE_KEYS.MOMENTS);
  if (!moments) return undefined;
  const count = parseMoments(moments).length;

  const userId = getUserId();
  if (!userId) {
    if (count > 0) throw new Error('Cannot preserve moments without an owner');
    return undefined;
  }
  const earlier = tryParse(SyncStorage.getItem(keyOf(userId)) ?? '');
  // A cloud backup is weighed against the time of the last change, which must not move on.
  if (isBackupOf(userId, earlier) && earlier.moments === moments) return undefined;
  const savedAt = findCloudTime(userId, moments) ?? Date.now();
  return { version: 1, userId, savedAt, moments };
}

const write = (backup: LocalMomentsBackup): void =>
  SyncStorage.setItem(keyOf(backup.userId), JSON.stringify(backup));

/** Copies the signed-in account's moments to where a sign-out leaves them alone. */
export function saveLocalMomentsBackup(): void {
  const backup = makeBackup();
  if (backup) write(backup);
}

/**
 * The same for a session that ends. No failure may hold that up, or nobody else could sign in any
 * more. A full store may have no room for the copy until the session's data is gone: the result,
 * called then, tries again.
 */
export function saveLastMomentsBackup(): () => void {
  let backup: LocalMomentsBackup | undefined;
  const save = () => {
    try {
      backup ??= makeBackup();
      if (backup) write(backup);
      backup = undefined;
    } catch (error) {
      // The message may quote the moments.
      logger.error('本地动态备份失败:', (error as Error).name);
    }
  };
  save();
  return save;
}

/** Brings the account's moments back; false when none were kept. */
export function restoreLocalMomentsBackup(userId: string): false | { savedAt: number } {
  if (!userId || userId !== getUserId()) {
    throw new AbortedError('Account changed during local moments restore');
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
  if (!userId) return;
  SyncStorage.removeItem(keyOf(userId));
  forgetCloudCopy(userId);
}
