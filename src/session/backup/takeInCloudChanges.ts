import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import { findCloudTime, noteCloudCopy, readCloudCopy } from './cloudCopy';
import {
  downloadBackup,
  isNewer,
  parseBackupMoments,
  readBackupMoments,
  UselessBackup,
} from './cloudFiles';
import { mergeMoments } from './mergeMoments';

/** Whether the backup had moments. */
async function takeIn(
  { url, createdAt }: UploadedFile,
  userId: string,
  isSameAccount: () => boolean,
): Promise<boolean> {
  const text = await readBackupMoments(await downloadBackup(url), userId);
  if (!text || !isSameAccount()) return false;
  const others = parseBackupMoments(text);
  const own = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const { holds } = readCloudCopy(userId);
  const hasOwnChanges = findCloudTime(userId, own) === undefined;
  store.set(momentsAtom, (moments) =>
    hasOwnChanges ? mergeMoments(moments, others, holds) : others,
  );
  noteCloudCopy(userId, text, Date.parse(createdAt));
  return true;
}

/**
 * Joins what other devices have put into the cloud with the moments of this one, which may have
 * changed too. It rejects when that could not be read, and changes nothing then.
 */
export async function takeInCloudChanges(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const isSameAccount = () => stillValid() && getUserId() === userId;
  const { files: backups } = await getUploadedFiles();
  const { time } = readCloudCopy(userId);
  for (const backup of backups) {
    if (!isSameAccount() || (time !== undefined && !isNewer(backup.createdAt, time))) return;
    try {
      if (await takeIn(backup, userId, isSameAccount)) return;
    } catch (error) {
      // One that is useless for ever hides none before it.
      if (!(error instanceof UselessBackup)) throw error;
    }
  }
}
