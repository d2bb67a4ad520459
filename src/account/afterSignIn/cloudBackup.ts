import { AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { getUploadedFiles, type BackupFile } from '@/core/uploads';
import { toast } from '@/platform/toast';
import {
  downloadBackup,
  readBackupMoments,
  recordCloudSync,
  replaceLocalMoments,
  UnusableBackupError,
  type BackupData,
} from '@/session';

/*
 * Replaces the moments (posts in the feed) on this device with those of a backup. Meanwhile, the user
 * cannot post a moment that would be lost: the app shows the sign-in screen or covers the screen.
 *
 * All functions take the id of the account for which the moments are meant. If another account has
 * signed in by the time they would change something, they reject with AbortedError instead.
 */

const RESTORE_TOAST = { id: 'restore' };

function throwIfAccountChanged(accountId: string): void {
  if (!accountId || accountId !== getUserId())
    throw new AbortedError('Account changed during backup restore');
}

/**
 * Replaces the moments on this device with the moments in `text`, the content of a backup file.
 * Even an empty list replaces them, so that deleted moments do not return from an older backup. The
 * result lacks `moments` if the backup has none.
 */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  const backup = await readBackupMoments(text, accountId);
  throwIfAccountChanged(accountId);
  if (!backup) return { user_id: accountId };
  replaceLocalMoments(backup);
  return { moments: backup.momentsJson, user_id: accountId };
}

export type MomentsRestoreOutcome =
  | 'restored'
  /** There is no backup, or no backup contains moments. */
  | 'noMoments';

async function downloadAndImportBackup(
  { url, createdAt }: BackupFile,
  accountId: string,
): Promise<MomentsRestoreOutcome> {
  const text = await downloadBackup(url);
  const { moments } = await importCloudBackup(text, accountId);
  if (!moments) return 'noMoments';
  recordCloudSync(accountId, moments, Date.parse(createdAt) || 0);
  return 'restored';
}

/** Imports the first backup that is intact and contains moments. `backups` begins with the newest. */
async function importFirstUsableBackup(
  backups: BackupFile[],
  accountId: string,
): Promise<MomentsRestoreOutcome> {
  let unusableBackupError: UnusableBackupError | undefined;
  for (const backup of backups) {
    try {
      const outcome = await downloadAndImportBackup(backup, accountId);
      if (outcome === 'restored') return outcome;
    } catch (error) {
      // Try the next backup, because an older backup may still be intact.
      if (!(error instanceof UnusableBackupError)) throw error;
      unusableBackupError = error;
    }
    throwIfAccountChanged(accountId);
  }
  if (unusableBackupError) throw unusableBackupError;
  return 'noMoments';
}

/**
 * Imports the newest cloud backup that is intact. Unless `silent` is set, shows a toast meanwhile
 * and after a success. Rejects with `UnusableBackupError` if there are only corrupt or deleted
 * backups, and with another error if a download fails.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
): Promise<MomentsRestoreOutcome> {
  const { files: backups } = await getUploadedFiles();
  throwIfAccountChanged(accountId);
  if (silent || backups.length === 0) return importFirstUsableBackup(backups, accountId);

  toast.loading(i18n.t('检测到云端备份，正在恢复...'), RESTORE_TOAST);
  let outcome: MomentsRestoreOutcome = 'noMoments';
  try {
    outcome = await importFirstUsableBackup(backups, accountId);
    return outcome;
  } finally {
    // Replace or dismiss the toast that says that the restore is in progress.
    if (outcome === 'restored') toast.success(i18n.t('恢复成功'), RESTORE_TOAST);
    else toast.dismiss(RESTORE_TOAST.id);
  }
}

/** Restores the moments like `restoreFromCloud`, but shows no toasts. */
export const restoreMomentsFromNewestBackup = (accountId: string): Promise<MomentsRestoreOutcome> =>
  restoreFromCloud(accountId, true);
