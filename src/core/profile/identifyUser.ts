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
 * Call this when a session ends, so that the next sign-in is reported to analytics, even if it is
 * the same user.
 */
export function resetProfileLoaded(): void {
  reportedUserId = '';
}

/**
 * Stores the ids of the signed-in user on the device. Once in each session, also reports the user's
 * id to analytics and crash reports.
 */
export function identifyUser({ id, uid2: tascalId }: UserProfile): void {
  // An unfinished sign-in needs the stored id of the previous user, to decide whether to delete
  // that user's data. Afterwards, the sign-in loads the profile again.
  if (SyncStorage.getItem(UNFINISHED_SIGN_IN_KEY)) return;
  if (tascalId && tascalId !== getTascalId())
    SyncStorage.trySetItem(STORAGE_KEYS.TASCAL_ID, tascalId);
  if (!id || id === reportedUserId) return;
  reportedUserId = id;
  SyncStorage.trySetItem(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}
