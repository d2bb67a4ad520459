import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { bindClientUid, getProfile, getUserId, updateProfile } from '@/core/profile';
import {
  atomStore,
  contactsAtom,
  momentsAtom,
  readStoredJson,
  STORAGE_KEYS,
  SyncStorage,
} from '@/core/state';
import type { UserProfile } from '@/model';
import {
  convertLegacyProfile,
  deleteLegacyProfile,
  hasLegacyProfile,
  readLegacyProfile,
} from './legacyProfile';

/*
 * Early app versions had no accounts. They stored a profile on the device, the "legacy profile",
 * with an id that also occurs in the user's other data. This file moves the profile and the other
 * data to the first account without a profile that signs in.
 */

const { MOMENTS, CONTACTS } = STORAGE_KEYS;

/**
 * Whether to move the legacy profile to an account. True if the device has a legacy profile, and the
 * account's own profile is empty.
 */
export const shouldMigrateData = (profile: Partial<UserProfile>): boolean =>
  !profile.name &&
  !profile.birthday &&
  !profile.gender &&
  !profile.status &&
  !profile.avatar &&
  hasLegacyProfile();

/**
 * Whether the data on this device comes from an early app version, and `migrateLocalDataToServer`
 * will move it to the account that is signing in. The sign-in must then keep the data.
 */
export async function shouldMigrateLocalData(): Promise<boolean> {
  const legacyId = readLegacyProfile()?.id;
  if (!legacyId || String(legacyId) !== getUserId()) return false;
  const accountProfile = await getProfile();
  return shouldMigrateData(accountProfile);
}

/**
 * Replaces the id from an early app version with the account's id in the moments, roles and chats on
 * this device. The id occurs in several fields, so this function searches the JSON text. The id is
 * long and unique, so no other text can match.
 */
function replaceStoredUserId(oldId: string, newId: string): void {
  const chats = SyncStorage.getAllKeys().filter((key) => key.startsWith('chat:'));
  for (const key of [MOMENTS, CONTACTS, ...chats]) {
    const text = SyncStorage.getItem(key);
    if (text) SyncStorage.setItem(key, text.replaceAll(oldId, newId));
  }
  atomStore.set(momentsAtom, readStoredJson(MOMENTS, []));
  atomStore.set(contactsAtom, readStoredJson(CONTACTS, []));
}

/**
 * Moves the data of an early app version without accounts to the account that has signed in.
 * Resolves to false if the server does not accept the profile. The legacy profile then stays on the
 * device, and the next sign-in tries again.
 */
export async function migrateLocalDataToServer({ id: accountId }: UserProfile): Promise<boolean> {
  const legacyProfile = readLegacyProfile();
  if (!legacyProfile) return false;
  const signal = getSessionSignal();
  const legacyId = legacyProfile.id ? String(legacyProfile.id) : '';
  try {
    // Replace the id before sending the profile. If the server stores the profile, but its response
    // is lost, the next sign-in skips this function, because the account already has a profile.
    if (legacyId) replaceStoredUserId(legacyId, accountId);

    if (legacyId) await bindClientUid(legacyId);
    const profile = await rejectIfAborted(signal, convertLegacyProfile(legacyProfile));
    await rejectIfAborted(signal, updateProfile(profile));
    deleteLegacyProfile();
    return true;
  } catch (error) {
    logger.warning('本地资料迁移失败:', error);
    return false;
  }
}
