import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import {
  deleteFile,
  getFile,
  getFilePath,
  noteCloudCopy,
  replaceInChunks,
  selectBackupData,
  type BackupData,
} from '@/session';

const COPY = 'cloudBackup.json';
const TOAST = { id: 'restore' };

const isSignedIn = (accountId: string): boolean => !!accountId && accountId === getUserId();

function assertSignedIn(accountId: string): void {
  if (!isSignedIn(accountId)) throw new Error('Account changed during backup restore');
}

/** The backup is gone or damaged, and will be the next time too. */
export class UselessBackup extends Error {}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // The parser's own message may quote the moments.
    throw new UselessBackup('The backup is no JSON');
  }
}

function applyMoments(text: string): void {
  const moments = parse(text);
  if (!Array.isArray(moments)) throw new UselessBackup('Invalid moments in the backup');
  store.set(momentsAtom, moments as MomentItem[]);
  SyncStorage.setItem(STORAGE_KEYS.MOMENTS, text);
}

/** Applies the moments of a backup, also of one that another account wrote. */
export async function importCloudBackup(text: string, accountId: string): Promise<BackupData> {
  assertSignedIn(accountId);
  const { user_id: writerId, moments } = selectBackupData(parse(text));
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
  if (status === 404 || status === 410) throw new UselessBackup('The backup is gone');
  if (status !== 200) throw new Error('The backup could not be downloaded');
  return getFile(COPY);
}

const forgetCopy = (): Promise<void> => deleteFile(COPY).catch(() => undefined);

/** Whether the backup changed anything; one that was written without moments does not. */
async function bringIn({ url, createdAt }: UploadedFile, accountId: string): Promise<boolean> {
  const text = await download(url);
  const data = isSignedIn(accountId) && (await importCloudBackup(text, accountId));
  await forgetCopy();
  if (!data || !data.moments) return false;
  noteCloudCopy(accountId, data.moments, Date.parse(createdAt) || 0);
  return true;
}

/**
 * Brings the newest cloud backup in that has moments, unless there is none or it is no newer than
 * `savedAt`. Answers whether it did. One that is useless hides none before it; it rejects with the
 * reason when no other one came.
 */
export async function restoreFromCloud(
  accountId: string,
  silent = false,
  savedAt?: number,
): Promise<boolean> {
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
      if (savedAt !== undefined && !isNewer(backup.createdAt, savedAt)) break;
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
