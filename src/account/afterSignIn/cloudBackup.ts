import { AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import { toast } from '@/platform/toast';
import {
  downloadBackup,
  noteCloudCopy,
  parseBackupMoments,
  readBackupMoments,
  UselessBackup,
  type BackupData,
} from '@/session';

const TOAST = { id: 'restore' };

const isSignedIn = (accountId: string): boolean => !!accountId && accountId === getUserId();

function assertSignedIn(accountId: string): void {
  if (!isSignedIn(accountId)) throw new AbortedError('Account changed during backup restore');
}

function applyMoments(text: string): void {
  store.set(momentsAtom, parseBackupMoments(text));
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, text);
}

/** Applies the moments of a backup, also of one that another account wrote. */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  assertSignedIn(accountId);
  const ownMoments = await readBackupMoments(text, accountId);
  assertSignedIn(accountId);
  if (ownMoments) applyMoments(ownMoments);
  return { ...(ownMoments !== undefined && { moments: ownMoments }), user_id: accountId };
}

/** Whether the backup changed anything; one that was written without moments does not. */
async function bringIn({ url, createdAt }: UploadedFile, accountId: string): Promise<boolean> {
  const text = await downloadBackup(url);
  const data = isSignedIn(accountId) && (await importCloudBackup(text, accountId));
  if (!data || !data.moments) return false;
  noteCloudCopy(accountId, data.moments, Date.parse(createdAt) || 0);
  return true;
}

/**
 * Puts the newest cloud backup that has moments in the place of those on the device, and answers
 * whether there was one. One that is useless hides none before it; it rejects with the reason when
 * no other one came.
 */
export async function restoreFromCloud(accountId: string, silent = false): Promise<boolean> {
  const { files: backups } = await getUploadedFiles();
  let isRestored = false;
  let useless: UselessBackup | undefined;
  const noteUseless = (error: unknown): false => {
    if (!(error instanceof UselessBackup)) throw error;
    useless = error;
    return false;
  };
  try {
    for (const backup of backups) {
      if (!silent) toast.loading(i18n.t('检测到云端备份，正在恢复...'), TOAST);
      isRestored = await bringIn(backup, accountId).catch(noteUseless);
      if (isRestored || !isSignedIn(accountId)) break;
    }
    if (useless && !isRestored && isSignedIn(accountId)) throw useless;
    if (isRestored && !silent) toast.success(i18n.t('恢复成功'), TOAST);
    return isRestored;
  } finally {
    if (!isRestored && !silent) toast.dismiss(TOAST.id);
  }
}
