import type { UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import { UNFINISHED_SIGN_IN_KEY } from '../api/storedTokens';
import { setSentryUser } from '../diagnostics';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getTascalId } from './storedIds';

/** The user id that was sent to analytics in this session. Empty before that. */
let reportedUserId = '';

/**
 * Call this when a session ends, so that the next sign-in is reported, even if the same user signs
 * in again.
 */
export function resetProfileLoaded(): void {
  reportedUserId = '';
}

/**
 * Stores the ids of the signed-in user on the device. Once in each session, also reports the user's
 * id to analytics and crash reports.
 */
export function identifyUser({ id, uid2: tascalId }: UserProfile): void {
  // Do not replace the stored ids while a sign-in is in progress. The sign-in compares the stored
  // user id with the new user's id, to find out whether it must delete another user's data.
  // Afterwards, it loads the profile again.
  if (SyncStorage.getItem(UNFINISHED_SIGN_IN_KEY)) return;
  if (tascalId && tascalId !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, tascalId);
  if (!id || id === reportedUserId) return;
  reportedUserId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}
