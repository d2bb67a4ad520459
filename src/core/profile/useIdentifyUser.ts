import { useEffect } from 'react';
import type { UserProfile } from '@/model';
import { sensorTrack } from '../analytics';
import { setSentryUser } from '../diagnostics';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { getTascalId } from './storedIds';

/** The id of the user who was last sent to analytics and crash reports. Empty after a sign-out. */
let identifiedUserId = '';

/**
 * Call this when a session ends, so that the next sign-in stores the user's id, and sends it to
 * analytics and crash reports, even if the same user signs in again.
 */
export function resetProfileLoaded(): void {
  identifiedUserId = '';
}

/**
 * Stores the user's id for `getUserId`, and sends it to analytics and crash reports, once for each
 * sign-in. A component that mounts during a sign-out may still pass the previous user. The next
 * user's id then differs, so it replaces the previous one.
 */
function identifyUser(id: string): void {
  if (id === identifiedUserId) return;
  identifiedUserId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

/**
 * Calls `identifyUser` as soon as the profile is loaded. All components with `useProfile` use this
 * hook, because any of them may be the first to get the profile. Only the first call has an effect.
 */
export function useIdentifyUser(profile: UserProfile | undefined): void {
  const userId = profile?.id;
  /** The id of the user's linked account in the sibling app, which is called Tascal. */
  const tascalId = profile?.uid2;
  useEffect(() => {
    if (userId) identifyUser(userId);
  }, [userId]);
  useEffect(() => {
    if (tascalId && tascalId !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, tascalId);
  }, [tascalId]);
}
