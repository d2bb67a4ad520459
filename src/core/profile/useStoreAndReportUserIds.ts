import { useEffect } from 'react';
import type { UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import { setSentryUser } from '../diagnostics';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getTascalId } from './storedIds';

/**
 * The id with which analytics and crash reports currently identify the user. Empty after a
 * sign-out.
 */
let identifiedUserId = '';

/**
 * Makes the next sign-in report the user's id to analytics again, even if the same user signs in.
 * Call this when a session ends. Despite its name, does not change the profile.
 */
export function resetProfileLoaded(): void {
  identifiedUserId = '';
}

/**
 * Stores and reports the user's id if it differs from the last one. A boolean such as `isReported`
 * would not be enough, because a late call for the previous user could set it to true, and the next
 * user's id would never be reported.
 */
function storeAndReportUserId(id: string): void {
  if (id === identifiedUserId) return;
  identifiedUserId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

/**
 * As soon as the profile is loaded, stores the ids of the user, and sends the user's id to analytics
 * and crash reports. Every component with `useProfile` calls this hook, but only the first call has
 * an effect.
 */
export function useStoreAndReportUserIds(profile: UserProfile | undefined): void {
  const userId = profile?.id;
  /** The id of the user's account in Tascal, the sibling app. */
  const tascalId = profile?.uid2;
  useEffect(() => {
    if (userId) storeAndReportUserId(userId);
  }, [userId]);
  useEffect(() => {
    if (tascalId && tascalId !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, tascalId);
  }, [tascalId]);
}
