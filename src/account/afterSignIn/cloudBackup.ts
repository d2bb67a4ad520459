import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { deleteFile, getFile, getFilePath, replaceInChunks, selectBackupData } from '@/session';
import type { BackupData } from '@/session';

const COPY = 'cloudBackup.json';
const TOAST = { id: 'restore' };

const isSignedIn = (accountId: string): boolean => !!accountId && accountId === getUserId();

function assertSignedIn(accountId: string): void {
  if (!isSignedIn(accountId)) throw new Error('Account changed during backup restore');
}

function applyMoments(text: string): void {
  const moments: unknown = JSON.parse(text);
  if (!Array.isArray(moments)) throw new Error('Invalid moments in the backup');
  store.set(momentsAtom, moments as MomentItem[]);
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, text);
}

/** Applies the moments of a backup, also of one that another account wrote. */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  assertSignedIn(accountId);
  const { user_id: writerId, moments } = selectBackupData(JSON.parse(text));
  const isForeign = !!writerId && writerId !== accountId;
  const ownMoments =
    moments && isForeign
      ? await replaceInChunks(moments, [{ oldId: writerId, newId: accountId }])
      : moments;
  assertSignedIn(accountId);
  if (ownMoments) applyMoments(ownMoments);
  return { ...(ownMoments !== undefined && { moments: ownMoments }), user_id: accountId };
}

function isNewer(createdAt: string, than: number): boolean {
  const time = Date.parse(createdAt);
  if (!Number.isFinite(time)) throw new Error(i18n.t('恢复失败'));
  return time > than;
}

async function download(url: string): Promise<string> {
  const { status } = await files.download(url, getFilePath(COPY));
  if (status !== 200) throw new Error('The backup could not be downloaded');
  return getFile(COPY);
}

const forgetCopy = (): Promise<void> => deleteFile(COPY).catch(() => undefined);

/** Whether the backup changed anything; one that was written without moments does not. */
async function bringIn({ url }: UploadedFile, accountId: string): Promise<boolean> {
  const text = await download(url);
  const data = isSignedIn(accountId) && (await importCloudBackup(text, accountId));
  await forgetCopy();
  return !!data && !!data.moments;
}

/**
 * Brings the newest cloud backup in that has moments, unless there is none or it is no newer than
 * `savedAt`. Answers whether it did.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
  savedAt?: number,
): Promise<boolean> {
  const { files: backups } = await getUploadedFiles();
  let isRestored = false;
  try {
    for (const backup of backups) {
      if (savedAt !== undefined && !isNewer(backup.createdAt, savedAt)) break;
      if (!silent) toast.loading(i18n.t('检测到云端备份，正在恢复...'), TOAST);
      isRestored = await bringIn(backup, accountId);
      if (isRestored || !isSignedIn(accountId)) break;
    }
    if (isRestored && !silent) toast.success(i18n.t('恢复成功'), TOAST);
    return isRestored;
  } finally {
    if (!isRestored && !silent) toast.dismiss(TOAST.id);
  }
}
