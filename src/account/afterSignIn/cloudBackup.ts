import { AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { atomStore, momentsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { getUploadedFiles, type BackupFile } from '@/core/uploads';
import { toast } from '@/platform/toast';
import {
  downloadBackup,
  extractMomentsJson,
  parseBackupMoments,
  recordCloudSync,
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
 * Even an empty list replaces them, so that deleted moments do not return from an older backup.
 */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  const momentsJson = await extractMomentsJson(text, accountId);
  throwIfAccountChanged(accountId);
  if (!momentsJson) return { user_id: accountId };
  atomStore.set(momentsAtom, parseBackupMoments(momentsJson));
  // Setting the atom also stores the moments, but their JSON may differ slightly from the JSON in
  // the backup. The difference would later count as a change by the user, so store exactly the JSON
  // from the backup.
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, momentsJson);
  return { moments: momentsJson, user_id: accountId };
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

/** Fetches the list of the account's backups, newest first. */
async function fetchBackups(accountId: string): Promise<BackupFile[]> {
  const { files } = await getUploadedFiles();
  throwIfAccountChanged(accountId);
  return files;
}

/** Imports the first backup in the list that is intact and contains moments. */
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
 * Imports the newest cloud backup that is intact. Rejects with `UnusableBackupError` if there are
 * only corrupt or deleted backups, and with another error if a download fails.
 */
export async function restoreMomentsFromNewestBackup(
  accountId: string,
): Promise<MomentsRestoreOutcome> {
  const backups = await fetchBackups(accountId);
  return importFirstUsableBackup(backups, accountId);
}

/**
 * Restores the moments like `restoreMomentsFromNewestBackup`. Unless `silent` is set, also shows a
 * toast during the restore and after a success.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
): Promise<MomentsRestoreOutcome> {
  if (silent) return restoreMomentsFromNewestBackup(accountId);
  const backups = await fetchBackups(accountId);
  if (backups.length === 0) return 'noMoments';
  toast.loading(i18n.t('检测到云端备份，正在恢复...'), RESTORE_TOAST);
  let isRestored = false;
  try {
    const outcome = await importFirstUsableBackup(backups, accountId);
    isRestored = outcome === 'restored';
    if (isRestored) toast.success(i18n.t('恢复成功'), RESTORE_TOAST);
    return outcome;
  } finally {
    // If nothing was restored, the toast still says that the restore is in progress, so remove the
    // toast.
    if (!isRestored) toast.dismiss(RESTORE_TOAST.id);
  }
}
