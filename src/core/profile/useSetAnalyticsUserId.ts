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
 * Call this when a session ends, so that the next sign-in reports the user's id to analytics again,
 * even if the same user signs in.
 */
export function resetProfileLoaded(): void {
  identifiedUserId = '';
}

/**
 * Stores the user's id, and sends it to analytics and crash reports. Does nothing if the id has not
 * changed. Do not use a flag instead: a late call with the previous user's id would set the flag,
 * and the next user's id would be ignored.
 */
function setAnalyticsUserId(id: string): void {
  if (id === identifiedUserId) return;
  identifiedUserId = id;
  SyncStorage.note(STORAGE_KEYS.USER_ID, id);
  sensorTrack.loginSensors(id);
  void setSentryUser(id);
  sensorTrack.startView(true);
}

/**
 * Sends the user's id to analytics and crash reports as soon as the profile is loaded. Every
 * component with `useProfile` calls this hook, but only the first call has an effect.
 */
export function useSetAnalyticsUserId(profile: UserProfile | undefined): void {
  const userId = profile?.id;
  /** The id of the user's account in Tascal, the sibling app. */
  const tascalId = profile?.uid2;
  useEffect(() => {
    if (userId) setAnalyticsUserId(userId);
  }, [userId]);
  useEffect(() => {
    if (tascalId && tascalId !== getTascalId()) SyncStorage.note(STORAGE_KEYS.TASCAL_ID, tascalId);
  }, [tascalId]);
}
