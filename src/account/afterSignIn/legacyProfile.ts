import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { copyPhotoWithoutMetadata, resolveImageUri } from '@/core/media';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { buildQiniuUrl, uploadImage } from '@/core/uploads';
import type { UserProfile } from '@/model';
import { revokeBrowserImageUrl } from '@/platform/images';

/** The profile that early app versions stored on the device. These versions had no accounts. */
interface LegacyProfile extends Partial<Omit<UserProfile, 'id' | 'birthday' | 'avatar'>> {
  /** The user's id on this device. Undefined if the profile has none. */
  id: string | undefined;
  /** Eight digits, for example "20000131". */
  birthday?: string | number;
  /** The path of a file on this device. */
  avatar?: string;
}

export const hasLegacyProfile = (): boolean => !!SyncStorage.getItem(STORAGE_KEYS.PROFILE);

/**
 * Reads the profile that early app versions stored on the device. Returns undefined if there is no
 * such profile, or if it is corrupt.
 */
export function readLegacyProfile(): LegacyProfile | undefined {
  const stored = tryParse(SyncStorage.getItem(STORAGE_KEYS.PROFILE));
  if (typeof stored !== 'object' || stored === null) return undefined;
  const { id, ...fields } = stored as { id?: string | number };
  return { ...fields, id: id ? String(id) : undefined };
}

export const deleteLegacyProfile = (): void => SyncStorage.removeItem(STORAGE_KEYS.PROFILE);

/** Converts a date such as "20000131" to "2000-01-31", the only format that the server accepts. */
const addDateHyphens = (digits: LegacyProfile['birthday']): string | undefined =>
  /^\d{8}$/.test(String(digits))
    ? String(digits).replace(/^(....)(..)(..)$/, '$1-$2-$3')
    : undefined;

/**
 * Uploads the avatar of the legacy profile, and resolves to its URL. Resolves to undefined if there
 * is no avatar or the upload fails, so that the rest of the profile is still sent.
 */
async function uploadLegacyAvatar(reference: string | undefined): Promise<string | undefined> {
  if (!reference) return undefined;
  try {
    const uri = resolveImageUri(String(reference));
    if (!uri) throw new Error('No such file');
    const photo = await copyPhotoWithoutMetadata(uri);
    const { success, file } = await uploadImage(photo.uri).finally(() =>
      revokeBrowserImageUrl(photo.uri),
    );
    if (!success) throw new Error('The storage refused the image');
    return buildQiniuUrl(file.key);
  } catch (error) {
    logger.warning('头像上传失败:', error);
    return undefined;
  }
}

/**
 * Converts a legacy profile to an update of the account's profile. Uploads the avatar, or leaves it
 * out if the upload fails. Never rejects.
 */
export async function convertLegacyProfile(
  legacyProfile: LegacyProfile,
): Promise<Partial<UserProfile>> {
  const { id, createdAt, birthday, avatar, ...commonFields } = legacyProfile;
  const avatarUrl = await uploadLegacyAvatar(avatar);
  return { ...commonFields, birthday: addDateHyphens(birthday), avatar: avatarUrl };
}
