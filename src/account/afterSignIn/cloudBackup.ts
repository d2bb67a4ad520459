import { AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import { toast } from '@/platform/toast';
import {
  downloadBackup,
  parseBackupMoments,
  readBackupMoments,
  recordCloudSync,
  UnusableBackupError,
  type BackupData,
} from '@/session';

const RESTORE_TOAST = { id: 'restore' };

const isSignedIn = (accountId: string): boolean => !!accountId && accountId === getUserId();

function assertSignedIn(accountId: string): void {
  if (!isSignedIn(accountId)) throw new AbortedError('Account changed during backup restore');
}

/**
 * Replaces the moments on the device by those of a backup. If another account has written the
 * backup, its id is replaced by that of this account. Rejects if the account changes meanwhile.
 */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  assertSignedIn(accountId);
  const moments = await readBackupMoments(text, accountId);
  assertSignedIn(accountId);
  if (moments) {
    store.set(momentsAtom, parseBackupMoments(moments));
    SyncStorage.setItem(STORAGE_KEYS.MOMENTS, moments);
  }
  return moments === undefined ? { user_id: accountId } : { moments, user_id: accountId };
}

/** Imports a backup from the cloud. Resolves to whether it had moments. */
async function importUploadedBackup(
  { url, createdAt }: UploadedFile,
  accountId: string,
): Promise<boolean> {
  const text = await downloadBackup(url);
  if (!isSignedIn(accountId)) return false;
  const { moments } = await importCloudBackup(text, accountId);
  if (!moments) return false;
  recordCloudSync(accountId, moments, Date.parse(createdAt) || 0);
  return true;
}

/** How a restore from the cloud has ended. "noBackup" also means that no backup has moments. */
export type RestoreOutcome = 'restored' | 'noBackup' | 'accountChanged';

/**
 * Imports the newest backup that has moments and can be read. Rejects if it cannot be downloaded
 * now, or with UselessBackup if there are only backups that can never be read.
 */
async function importNewestBackup(
  accountId: string,
  onBeforeImport: () => void,
): Promise<RestoreOutcome> {
  const { files: newestFirst } = await getUploadedFiles();
  let uselessBackup: UnusableBackupError | undefined;
  for (const backup of newestFirst) {
    if (!isSignedIn(accountId)) return 'accountChanged';
    onBeforeImport();
    try {
      const isImported = await importUploadedBackup(backup, accountId);
      if (isImported) return 'restored';
    } catch (error) {
      // An older backup may still be intact.
      if (!(error instanceof UnusableBackupError)) throw error;
      uselessBackup = error;
    }
  }
  if (!isSignedIn(accountId)) return 'accountChanged';
  if (uselessBackup) throw uselessBackup;
  return 'noBackup';
}

/**
 * Replaces the moments on the device by those of the newest cloud backup, and shows the progress
 * unless `silent` is set. Rejects as `importNewestBackup` does.
 */
export async function restoreFromCloud(accountId: string, silent = false): Promise<RestoreOutcome> {
  if (silent) return importNewestBackup(accountId, () => undefined);
  let isRestored = false;
  try {
    const outcome = await importNewestBackup(accountId, () =>
      toast.loading(i18n.t('检测到云端备份，正在恢复...'), RESTORE_TOAST),
    );
    isRestored = outcome === 'restored';
    if (isRestored) toast.success(i18n.t('恢复成功'), RESTORE_TOAST);
    return outcome;
  } finally {
    if (!isRestored) toast.dismiss(RESTORE_TOAST.id);
  }
}
