import { createCrashCopyOf } from '@/platform/durable-storage';
import { toRecord, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import { SyncStorage } from '../state/syncStorage';
import { getRefreshToken, getToken } from './storedTokens';

/*
 * Browsers write the key-value store to the disk only some seconds later, so a crash can revert a
 * sign-in, a token refresh or a sign-out. This file keeps a second copy of the session that
 * survives a crash.
 */

const SESSION_ORIGIN_KEY = 'session_origin';

interface BackedUpSession {
  accessToken: string;
  refreshToken: string;
  /**
   * JSON text that describes the sign-in. The app needs it to repeat a sign-in that a crash has
   * reverted.
   */
  origin: string;
}

/** What a crash has reverted in the key-value store. */
export type RevertedChange =
  { kind: 'nothing' } | { kind: 'signOut' } | { kind: 'session'; session: BackedUpSession };

const sessionBackup = createCrashCopyOf('session');

let changeCount = 0;

/**
 * Copies the stored session to the crash-safe backup. Call this after each change, also after
 * removing the session. Resolves when the backup is on the disk. Never rejects.
 */
export function backUpSession(): Promise<void> {
  changeCount += 1;
  const session: { [Part in keyof BackedUpSession]: string | null } = {
    accessToken: getToken(),
    refreshToken: getRefreshToken(),
    origin: SyncStorage.getItem(SESSION_ORIGIN_KEY),
  };
  return sessionBackup.write(session.accessToken ? JSON.stringify(session) : null);
}

export const getSessionOrigin = (): string | null => SyncStorage.getItem(SESSION_ORIGIN_KEY);

export function setSessionOrigin(origin: string | null): void {
  if (origin) SyncStorage.setItem(SESSION_ORIGIN_KEY, origin);
  else SyncStorage.removeItem(SESSION_ORIGIN_KEY);
}

/**
 * Stores the description of the sign-in with which the current session began, also in the backup.
 */
export function recordSessionOrigin(origin: string): void {
  setSessionOrigin(origin);
  void backUpSession();
}

/**
 * Compares the stored session with the backup, and resolves to the change that a crash has
 * reverted.
 */
export async function readRevertedChange(): Promise<RevertedChange> {
  const countBefore = changeCount;
  const text = await sessionBackup.readNewer();
  // If the session was changed while the backup was read, the stored session is newer.
  if (changeCount !== countBefore || text === undefined) return { kind: 'nothing' };
  if (text === null) return { kind: 'signOut' };
  const session = JSON.parse(text) as BackedUpSession;
  // A session with a missing value, such as the description of its sign-in, cannot be restored.
  const isComplete = Object.values(session).every(Boolean);
  return isComplete ? { kind: 'session', session } : { kind: 'nothing' };
}

/**
 * Whether a session from the backup belongs to the stored user. If so, the crash has reverted only
 * a token refresh, not a sign-in.
 */
export function belongsToStoredUser({ origin }: BackedUpSession): boolean {
  const { profile } = toRecord(toRecord(tryParse(origin)).reply);
  return toRecord(profile).uid === getUserId();
}
