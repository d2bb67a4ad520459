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

/** The profile that early app versions stored on the device, before the app had accounts. */
interface LegacyProfile extends Partial<Omit<UserProfile, 'id' | 'birthday' | 'avatar'>> {
  /** The user's id on this device, from before the app had accounts. */
  id?: string | number;
  /** Eight digits, for example "20000131". */
  birthday?: string | number;
  /** The path of a file on this device. */
  avatar?: string;
}

/** Returns undefined if no profile is stored, or if its text is corrupt. */
function readLegacyProfile(): LegacyProfile | undefined {
  const stored = tryParse(SyncStorage.getItem(PROFILE));
  return typeof stored === 'object' && stored !== null ? stored : undefined;
}

/**
 * Whether the account needs the profile that an early app version stored on this device. True if
 * the device has such a profile, and the account's own profile is empty.
 */
export const shouldMigrateData = (profile: Partial<UserProfile>): boolean =>
  !profile.name &&
  !profile.birthday &&
  !profile.gender &&
  !profile.status &&
  !profile.avatar &&
  !!SyncStorage.getItem(PROFILE);

/**
 * Whether to keep the data on this device for the account that signs in. True if the data was
 * created before the app had accounts, and its profile will be migrated to the account.
 */
export async function shouldKeepLocalData(): Promise<boolean> {
  const localId = readLegacyProfile()?.id;
  if (!localId || String(localId) !== getUserId()) return false;
  const accountProfile = await getProfile();
  return shouldMigrateData(accountProfile);
}

/** Converts a date such as "20000131" to "2000-01-31", the only format that the server accepts. */
const addDateHyphens = (digits: LegacyProfile['birthday']): string | undefined =>
  /^\d{8}$/.test(String(digits))
    ? String(digits).replace(/^(....)(..)(..)$/, '$1-$2-$3')
    : undefined;

/**
 * Uploads the avatar of the local profile. Resolves to undefined if the profile has no avatar or if
 * the upload fails.
 */
async function uploadLocalAvatar(reference: string | undefined): Promise<string | undefined> {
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
 * Replaces the old user id with the account's id in all data on this device. The id occurs in
 * several fields, so this function searches the JSON text. Other text cannot change, because the
 * old id is long and unique.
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

async function migrateProfile(accountId: string): Promise<boolean> {
  const localProfile = readLegacyProfile();
  if (!localProfile) return false;
  const signal = getSessionSignal();
  const { id, createdAt, birthday, avatar, ...fields } = localProfile;
  const localId = id ? String(id) : '';

  if (localId) await bindClientUid(localId);
  // If the avatar cannot be uploaded, upload the rest of the profile without it, because the
  // avatar's file may be lost for good.
  const avatarUrl = await rejectIfAborted(signal, uploadLocalAvatar(avatar));
  await updateProfile({ ...fields, birthday: addDateHyphens(birthday), avatar: avatarUrl });
  if (signal.aborted) return false;
  if (localId) replaceStoredUserId(localId, accountId);
  // Delete the stored profile last, so that the next sign-in can try again after a failure.
  SyncStorage.removeItem(PROFILE);
  return true;
}

/**
 * Moves the profile that an early app version stored on this device to the account. Resolves to
 * whether that was successful. Never rejects: after a failure, the profile stays on the device
 * until the next sign-in.
 */
export async function migrateLocalDataToServer({ id }: UserProfile): Promise<boolean> {
  try {
    return await migrateProfile(id);
  } catch (error) {
    logger.warning('本地资料迁移失败:', error);
    return false;
  }
}
