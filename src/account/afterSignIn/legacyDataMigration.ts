import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { bindClientUid, getProfile, getUserId, updateProfile } from '@/core/profile';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import type { UserProfile } from '@/model';
import { getLegacyChatStorageKeys } from '@/session';
import {
  convertLegacyProfile,
  deleteLegacyProfile,
  hasLegacyProfile,
  readLegacyProfile,
} from './legacyProfile';

/*
 * Early app versions had no accounts. They stored a profile on the device, the "legacy profile",
 * with an id that also occurs in the user's moments (posts), roles and chats. This file moves the
 * profile and the other data to the first account that signs in, if its own profile is empty.
 *
 * No second account can get the legacy profile, even if the migration has failed: signing out, or
 * signing in to another account, deletes it (`deleteStoredAndCachedData`).
 */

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
 * Whether a sign-in must keep the data on this device, because it comes from an early app version
 * and `migrateLocalDataToServer` will move it to the new account.
 */
export async function shouldKeepLocalData(): Promise<boolean> {
  const legacyId = readLegacyProfile()?.id;
  const isLegacyData = legacyId !== undefined && legacyId === getUserId();
  if (!isLegacyData) return false;
  const accountProfile = await getProfile();
  return shouldMigrateData(accountProfile);
}

const ATOM_KEYS_WITH_USER_ID = [STORAGE_KEYS.MOMENTS, STORAGE_KEYS.CONTACTS];

/**
 * Replaces the user's id in the JSON text of the moments, roles and chats. The id is long and
 * unique, so no other text can match.
 */
function replaceStoredUserId(oldId: string, newId: string): void {
  for (const key of [...ATOM_KEYS_WITH_USER_ID, ...getLegacyChatStorageKeys()]) {
    const text = SyncStorage.getItem(key);
    if (text) SyncStorage.setItem(key, text.replaceAll(oldId, newId));
  }
  ATOM_KEYS_WITH_USER_ID.forEach(reloadPersistedAtom);
}

/**
 * Moves the data of an early app version to the account that has signed in: gives the data on the
 * device to the account, and uploads the profile. Resolves to whether this has succeeded, and never
 * rejects.
 */
export async function migrateLocalDataToServer({ id: accountId }: UserProfile): Promise<boolean> {
  const legacyProfile = readLegacyProfile();
  if (!legacyProfile) return false;
  const signal = getSessionSignal();
  try {
    if (legacyProfile.id) {
      // Replace the id before `updateProfile` uploads the profile below. This function does not run
      // again once the account has a profile, so after a lost response, the old id would stay.
      replaceStoredUserId(legacyProfile.id, accountId);
      await bindClientUid(legacyProfile.id);
    }
    const profile = await rejectIfAborted(signal, convertLegacyProfile(legacyProfile));
    await rejectIfAborted(signal, updateProfile(profile));
    deleteLegacyProfile();
    return true;
  } catch (error) {
    logger.warning('本地资料迁移失败:', error);
    return false;
  }
}
