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
 * Replaces the moments (the user's posts) on this device with the moments of a backup. If another
 * account has written the backup, also replaces the user id in it. Rejects if the account changes
 * in the meantime.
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

/** Downloads a cloud backup and imports it. Resolves to whether the backup contained moments. */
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

/**
 * The result of a restore from the cloud. "noBackup" means that there is no backup, or that no
 * backup contains moments.
 */
export type CloudRestoreOutcome = 'restored' | 'noBackup' | 'accountChanged';

/**
 * Imports the newest backup that contains moments and is intact. Rejects if a backup cannot be
 * downloaded now. Rejects with `UnusableBackupError` if backups exist but are all deleted or
 * corrupt.
 */
async function importNewestBackup(
  accountId: string,
  onBeforeImport: () => void,
): Promise<CloudRestoreOutcome> {
  const { files: newestFirst } = await getUploadedFiles();
  let unusableBackupError: UnusableBackupError | undefined;
  for (const backup of newestFirst) {
    if (!isSignedIn(accountId)) return 'accountChanged';
    onBeforeImport();
    try {
      const isImported = await importUploadedBackup(backup, accountId);
      if (isImported) return 'restored';
    } catch (error) {
      // Try the next backup, because an older backup may still be intact.
      if (!(error instanceof UnusableBackupError)) throw error;
      unusableBackupError = error;
    }
  }
  if (!isSignedIn(accountId)) return 'accountChanged';
  if (unusableBackupError) throw unusableBackupError;
  return 'noBackup';
}

/**
 * Replaces the moments on this device with the moments of the newest cloud backup. Shows the
 * progress unless `silent` is set. Rejects if a backup cannot be downloaded now, or if all backups
 * are deleted or corrupt.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
): Promise<CloudRestoreOutcome> {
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
