import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getLocalFilePrefix, redrawPhoto } from '@/core/media';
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

/** Early versions kept the profile on the device; an account without one takes it over. */
export const shouldMigrateData = (profile: Partial<UserProfile>): boolean =>
  !profile.name &&
  !profile.birthday &&
  !profile.gender &&
  !profile.status &&
  !profile.avatar &&
  !!SyncStorage.getItem(PROFILE);

/**
 * Whether what the device holds comes from before there were accounts, and the account that signs
 * in takes it over with the profile.
 */
export async function takesOverLocalProfile(): Promise<boolean> {
  const { id } = Object(tryParse(SyncStorage.getItem(PROFILE))) as { id?: unknown };
  return !!id && String(id) === getUserId() && shouldMigrateData(await getProfile());
}

/** "20000131" as the server writes it; it takes no other form. */
const toDate = (digits: unknown): string | undefined =>
  /^\d{8}$/.test(String(digits))
    ? String(digits).replace(/^(....)(..)(..)$/, '$1-$2-$3')
    : undefined;

async function uploadAvatar(reference: unknown): Promise<string | undefined> {
  if (!reference) return undefined;
  try {
    const uri = getLocalFilePrefix(String(reference));
    if (!uri) throw new Error('No such file');
    const photo = await redrawPhoto(uri);
    const { success, file } = await uploadImage(photo.uri).finally(() => releaseImage(photo.uri));
    if (!success) throw new Error('The storage refused the picture');
    return buildQiniuUrl(file.key);
  } catch (error) {
    logger.warning('头像上传失败:', error);
    return undefined;
  }
}

/** Puts the account's id where the device's own one stands. */
function replaceStoredId(oldId: string, newId: string): void {
  const chats = SyncStorage.getAllKeys().filter((key) => key.startsWith('chat:'));
  for (const key of [MOMENTS, CONTACTS, USER_ID, ...chats]) {
    const text = SyncStorage.getItem(key);
    if (text) SyncStorage.setItem(key, text.replaceAll(oldId, newId));
  }
  store.set(momentsAtom, readStoredJson(MOMENTS, []));
  store.set(contactsAtom, readStoredJson(CONTACTS, []));
}

async function migrate(accountId: string): Promise<boolean> {
  const stored = tryParse(SyncStorage.getItem(PROFILE));
  if (typeof stored !== 'object' || stored === null) return false;
  const signal = getSessionSignal();
  const { id, createdAt, birthday, avatar, ...fields } = stored as Record<string, unknown>;
  const oldId = id ? String(id) : '';

  if (oldId) await bindClientUid(oldId);
  await updateProfile({
    ...fields,
    birthday: toDate(birthday),
    avatar: await rejectIfAborted(signal, uploadAvatar(avatar)),
  });
  if (signal.aborted) return false;
  if (oldId) replaceStoredId(oldId, accountId);
  SyncStorage.removeItem(PROFILE);
  return true;
}

/** Carries the device's profile over to the account. A failure leaves it for the next sign-in. */
export const migrateLocalDataToServer = ({ id }: UserProfile): Promise<boolean> =>
  migrate(id).catch(() => false);
