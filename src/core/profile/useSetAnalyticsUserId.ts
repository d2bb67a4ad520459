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
 * Call this when a session ends. Otherwise, `setAnalyticsUserId` would do nothing if the same user signs
 * in again.
 */
export function resetProfileLoaded(): void {
  identifiedUserId = '';
}

/**
 * Stores the user's id, and sends it to analytics and crash reports, but only once after each
 * sign-in. Compares the ids instead of using a flag, because a component may still pass the
 * previous user's id during a sign-out.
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
