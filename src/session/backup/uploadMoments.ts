import { getServerTime } from '@/core/api/serverTime';
import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { uploadJson } from '@/core/uploads';
import { readBackupData } from './backupData';
import { areMomentsInCloud, recordCloudSync } from './cloudSyncRecord';
import { exportAllData, getFilePath } from './exportFiles';
import { mergeNewestCloudBackup } from './mergeNewestCloudBackup';

const EMPTY_LIST_JSON = '[]';

const readMomentsJson = (): string => SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '';

/**
 * Whether the moments on this device have changed since the last upload, for example because the
 * user has deleted all of them.
 *
 * Without a change, do not upload automatically: devices restore only the newest backup, so the
 * upload could hide the backup of another device.
 */
export function hasMomentChangesToUpload(): boolean {
  const moments = readMomentsJson();
  return !!moments && !areMomentsInCloud(getUserId() ?? '', moments);
}

/**
 * Whether the user can start a backup by hand. Unlike automatic uploads, this is also possible
 * without a change since the last upload, as long as there are moments.
 */
export function canBackUpMoments(): boolean {
  const hasMoments = !['', EMPTY_LIST_JSON].includes(readMomentsJson());
  return hasMoments || hasMomentChangesToUpload();
}

/**
 * Uploads the moments (posts) of this device, merged with the newest backup in the cloud, because
 * devices restore only the newest backup. Rejects if the merge or the upload fails. Resolves to
 * false if the account has changed or `stillValid` has returned false.
 *
 * If two devices upload at the same time, the later backup lacks the changes of the other device,
 * because the server accepts every backup.
 */
export async function uploadMoments(stillValid = () => true): Promise<boolean> {
  // Upload the moments even if no user id is stored. Without the id, a sign-out cannot keep the
  // moments on this device, so they would be lost if they were not uploaded.
  const userId = getUserId();
  const mayContinue = () => stillValid() && getUserId() === userId;
  await mergeNewestCloudBackup(mayContinue);
  if (!mayContinue()) return false;
  const data = readBackupData();
  // Do not upload corrupt moments. Other devices restore only the newest backup, so they would not
  // get the intact moments of earlier backups.
  const { moments = '' } = data;
  if (!Array.isArray(tryParse(moments))) throw new Error('The moments cannot be read');
  // This file also stays on the device, in the user's list of exported files.
  const fileName = await exportAllData(data);
  await uploadJson(getFilePath(fileName), mayContinue);
  if (!mayContinue()) return false;
  if (userId) recordCloudSync(userId, moments, getServerTime());
  return true;
}
