import { getServerTime } from '@/core/api/serverTime';
import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { uploadJson } from '@/core/uploads';
import { findMomentsUploadTime, recordCloudSync } from './cloudSyncRecord';
import { exportAllData, getFilePath } from './exportFiles';
import { mergeNewestCloudBackup } from './mergeNewestCloudBackup';

/** The stored JSON of the moments. */
const readMoments = (): string => SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '';

/**
 * Returns whether this device has moments that are not in the cloud. Never upload unchanged
 * moments: they would become the newest backup and hide what another device has uploaded.
 */
export function hasMomentsToUpload(): boolean {
  const moments = readMoments();
  return !!moments && findMomentsUploadTime(getUserId() ?? '', moments) === undefined;
}

/** Returns whether the user has any moments. */
export const hasMoments = (): boolean => hasMomentsToUpload() || readMoments().length > '[]'.length;

/**
 * Uploads the moments of this device as the account's newest backup. First merges the backups of
 * other devices, because devices restore only the newest one. Rejects if the other backups cannot
 * be fetched or the upload fails. Resolves without an upload if the account changes or `stillValid`
 * returns false.
 */
export async function uploadMoments(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  const isSameAccount = () => stillValid() && getUserId() === userId;
  await mergeNewestCloudBackup(isSameAccount);
  if (!isSameAccount()) return;
  const moments = readMoments();
  const fileName = await exportAllData();
  // Do not upload corrupt moments: as the newest backup, they would hide intact ones. The exported
  // file on this device keeps them.
  if (!Array.isArray(tryParse(moments))) throw new Error('The moments cannot be read');
  await uploadJson(getFilePath(fileName), isSameAccount);
  if (userId && isSameAccount()) recordCloudSync(userId, moments, getServerTime());
}
