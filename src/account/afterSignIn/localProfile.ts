import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getLocalFilePrefix, sanitizePhoto } from '@/core/media';
import { bindClientUid, getProfile, getUserId, updateProfile } from '@/core/profile';
import {
  contactsAtom,
  momentsAtom,
  readStoredJson,
  STORAGE_KEYS,
  store,
  SyncStorage,
} from '@/core/state';
import { buildQiniuUrl, uploadImage } from '@/core/uploads';
import type { UserProfile } from '@/model';
import { releaseImage } from '@/platform/images';

const { PROFILE, MOMENTS, CONTACTS, USER_ID } = STORAGE_KEYS;

/**
 * Whether to copy the profile that an early app version stored on this device into the account,
 * because the account's own profile is empty.
 */
export const shouldMigrateData = (profile: Partial<UserProfile>): boolean =>
  !profile.name &&
  !profile.birthday &&
  !profile.gender &&
  !profile.status &&
  !profile.avatar &&
  !!SyncStorage.getItem(PROFILE);

/**
 * Whether the account that signs in should take over the data on this device, which was created
 * before the app had accounts.
 */
export async function shouldAdoptLocalData(): Promise<boolean> {
  const { id } = Object(tryParse(SyncStorage.getItem(PROFILE))) as { id?: unknown };
  if (!id || String(id) !== getUserId()) return false;
  const accountProfile = await getProfile();
  return shouldMigrateData(accountProfile);
}

/** Converts a date such as "20000131" to "2000-01-31", the only format that the server accepts. */
const addDateHyphens = (digits: unknown): string | undefined =>
  /^\d{8}$/.test(String(digits))
    ? String(digits).replace(/^(....)(..)(..)$/, '$1-$2-$3')
    : undefined;

/**
 * Uploads the avatar of the local profile. Resolves to undefined if the profile has no avatar or if
 * the upload fails.
 */
async function uploadLocalAvatar(reference: unknown): Promise<string | undefined> {
  if (!reference) return undefined;
  try {
    const uri = getLocalFilePrefix(String(reference));
    if (!uri) throw new Error('No such file');
    const photo = await sanitizePhoto(uri);
    const { success, file } = await uploadImage(photo.uri).finally(() => releaseImage(photo.uri));
    if (!success) throw new Error('The storage refused the image');
    return buildQiniuUrl(file.key);
  } catch (error) {
    logger.warning('头像上传失败:', error);
    return undefined;
  }
}

/**
 * Replaces the user id that this device used before the sign-in with the account's id, in all
 * stored data.
 */
function replaceStoredUserId(oldId: string, newId: string): void {
  const chats = SyncStorage.getAllKeys().filter((key) => key.startsWith('chat:'));
  for (const key of [MOMENTS, CONTACTS, USER_ID, ...chats]) {
    const text = SyncStorage.getItem(key);
    if (text) SyncStorage.setItem(key, text.replaceAll(oldId, newId));
  }
  store.set(momentsAtom, readStoredJson(MOMENTS, []));
  store.set(contactsAtom, readStoredJson(CONTACTS, []));
}

async function moveProfileToAccount(accountId: string): Promise<boolean> {
  const stored = tryParse(SyncStorage.getItem(PROFILE));
  if (typeof stored !== 'object' || stored === null) return false;
  const signal = getSessionSignal();
  const { id, createdAt, birthday, avatar, ...fields } = stored as Record<string, unknown>;
  const localId = id ? String(id) : '';

  if (localId) await bindClientUid(localId);
  const avatarUrl = await rejectIfAborted(signal, uploadLocalAvatar(avatar));
  await updateProfile({ ...fields, birthday: addDateHyphens(birthday), avatar: avatarUrl });
  if (signal.aborted) return false;
  if (localId) replaceStoredUserId(localId, accountId);
  // Remove the profile only when everything else has succeeded, so that the next sign-in can retry
  // after a failure.
  SyncStorage.removeItem(PROFILE);
  return true;
}

/**
 * Moves the profile that an early app version stored on this device to the account. Resolves to
 * whether that was successful. Never rejects: after a failure, the profile stays on the device
 * until the next sign-in.
 */
export const migrateLocalDataToServer = ({ id }: UserProfile): Promise<boolean> =>
  moveProfileToAccount(id).catch(() => false);
