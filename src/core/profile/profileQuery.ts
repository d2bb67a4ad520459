import { queryOptions } from '@tanstack/react-query';
import type { UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import type { ApiRequestOptions } from '../api';
import { UNFINISHED_SIGN_IN_KEY } from '../api/storedTokens';
import { setSentryUser } from '../diagnostics';
import { queryKeys } from '../query/queryKeys';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getProfile } from './profileApi';
import { getTascalId } from './storedIds';

/** The id of the user whose profile was loaded in this session. Empty until then. */
let loadedProfileId = '';

/**
 * Call this when a session ends, so that the next sign-in is reported to analytics, even if the
 * same user signs in again.
 */
export function resetProfileLoaded(): void {
  loadedProfileId = '';
}

/**
 * Stores the user's ids on the device. Once in each session, also sends the user's id to analytics
 * and crash reports.
 */
function storeAndReportUserIds({ id, uid2: tascalId }: UserProfile): void {
  // Do not replace the stored ids while a sign-in is in progress. The sign-in compares the stored
  // user id with the new user's id, to find out whether it must delete another user's data.
  // Afterwards, it loads the profile again.
  if (SyncStorage.getItem(UNFINISHED_SIGN_IN_KEY)) return;
  if (tascalId && tascalId !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, tascalId);
  if (!id || id === loadedProfileId) return;
  loadedProfileId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

export async function loadProfile(options?: ApiRequestOptions): Promise<UserProfile> {
  const profile = await getProfile(options);
  storeAndReportUserIds(profile);
  return profile;
}

/** The cached profile of the signed-in user, which all screens share. */
export const profileQuery = queryOptions({
  queryKey: [queryKeys.profile],
  queryFn: () => loadProfile(),
});
