import { getServerTime } from '@/core/api/serverTime';
import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { uploadJson } from '@/core/uploads';
import { findCloudTime, noteCloudCopy } from './cloudCopy';
import { exportAllData, getFilePath } from './exportFiles';
import { takeInCloudChanges } from './takeInCloudChanges';

const readMoments = (): string => SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '';

/**
 * Whether the device has moments that the cloud lacks. What has not changed stays here: uploaded
 * again, it would be the newest backup and hide what another device has added.
 */
export function hasMomentsToUpload(): boolean {
  const moments = readMoments();
  return !!moments && findCloudTime(getUserId() ?? '', moments) === undefined;
}

/** Whether there are moments at all. */
export const hasMoments = (): boolean => hasMomentsToUpload() || readMoments().length > '[]'.length;

/**
 * Makes the moments of this device the account's newest backup, together with what other devices
 * have uploaded meanwhile: it would hide them. When those cannot be read, the moments wait here. It
 * ends quietly once the account has changed.
 */
export async function uploadMoments(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  const isSameAccount = () => stillValid() && getUserId() === userId;
  await takeInCloudChanges(isSameAccount);
  if (!isSameAccount()) return;
  const moments = readMoments();
  const name = await exportAllData();
  // Damaged ones stay in the file on this device. In the cloud they would hide those before them.
  if (!Array.isArray(tryParse(moments))) throw new Error('The moments cannot be read');
  await uploadJson(getFilePath(name), isSameAccount);
  if (userId && isSameAccount()) noteCloudCopy(userId, moments, getServerTime());
}
