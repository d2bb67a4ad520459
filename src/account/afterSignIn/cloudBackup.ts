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

const RESTORE_TOAST = { id: 'restore' };

const isAccountSignedIn = (accountId: string): boolean => !!accountId && accountId === getUserId();

function assertAccountSignedIn(accountId: string): void {
  if (!isAccountSignedIn(accountId))
    throw new AbortedError('Account changed during backup restore');
}

/** Shows the moments in `momentsJson`, and stores exactly this text on the device. */
function replaceMoments(momentsJson: string): void {
  atomStore.set(momentsAtom, parseBackupMoments(momentsJson));
  // Setting the atom has also stored the moments, but perhaps as a slightly different text, which
  // would later count as a change by the user.
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, momentsJson);
}

/**
 * Replaces the moments (posts in the feed) on this device with the moments of a backup. Rejects if
 * another account signs in before the end, because that account must not get the moments.
 */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  assertAccountSignedIn(accountId);
  const moments = await extractMomentsJson(text, accountId);
  assertAccountSignedIn(accountId);
  if (!moments) return { user_id: accountId };
  replaceMoments(moments);
  return { moments, user_id: accountId };
}

/** The result of restoring the moments from the cloud, unless an error occurs. */
export type MomentsRestoreOutcome =
  | 'restored'
  /** There is no backup, or no backup contains moments. */
  | 'noMoments'
  /**
   * Another user has signed in during the download, so nothing was changed. After a sign-in during
   * the import, the promise rejects with AbortedError instead.
   */
  | 'accountChanged';

async function importUploadedBackup(
  { url, createdAt }: BackupFile,
  accountId: string,
): Promise<MomentsRestoreOutcome> {
  const text = await downloadBackup(url);
  if (!isAccountSignedIn(accountId)) return 'accountChanged';
  const { moments } = await importCloudBackup(text, accountId);
  if (!moments) return 'noMoments';
  recordCloudSync(accountId, moments, Date.parse(createdAt) || 0);
  return 'restored';
}

/**
 * Replaces the moments on this device with the moments of the newest cloud backup that is intact.
 * Rejects with `UnusableBackupError` if there are only corrupt or deleted backups, and with another
 * error if a download fails. Calls `onBeforeImport` before each attempt.
 */
export async function importNewestBackup(
  accountId: string,
  onBeforeImport?: () => void,
): Promise<MomentsRestoreOutcome> {
  const { files: newestFirst } = await getUploadedFiles();
  let unusableBackupError: UnusableBackupError | undefined;
  for (const backup of newestFirst) {
    if (!isAccountSignedIn(accountId)) return 'accountChanged';
    onBeforeImport?.();
    try {
      const outcome = await importUploadedBackup(backup, accountId);
      if (outcome !== 'noMoments') return outcome;
    } catch (error) {
      // Try the next backup, because an older backup may still be intact.
      if (!(error instanceof UnusableBackupError)) throw error;
      unusableBackupError = error;
    }
  }
  if (!isAccountSignedIn(accountId)) return 'accountChanged';
  if (unusableBackupError) throw unusableBackupError;
  return 'noMoments';
}

/**
 * Restores the moments from the newest cloud backup, as `importNewestBackup` does. Also shows the
 * progress and a success in a toast, unless `silent` is set.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
): Promise<MomentsRestoreOutcome> {
  if (silent) return importNewestBackup(accountId);
  let isRestored = false;
  try {
    const outcome = await importNewestBackup(accountId, () =>
      toast.loading(i18n.t('检测到云端备份，正在恢复...'), RESTORE_TOAST),
    );
    isRestored = outcome === 'restored';
    if (isRestored) toast.success(i18n.t('恢复成功'), RESTORE_TOAST);
    return outcome;
  } finally {
    // If nothing was restored, the toast still says that the restore is in progress, so remove the
    // toast.
    if (!isRestored) toast.dismiss(RESTORE_TOAST.id);
  }
}
