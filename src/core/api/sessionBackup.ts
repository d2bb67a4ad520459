import { createCrashCopyOf } from '@/platform/durable-storage';
import { toRecord, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import { SyncStorage } from '../state/syncStorage';
import { getRefreshToken, getToken } from './storedTokens';

/*
 * A browser writes its key-value store to the disk some seconds later, so a crash can revert a
 * sign-in, a token refresh or a sign-out. This backup of the session survives the crash.
 */

const ORIGIN_KEY = 'session_origin';

interface Session {
  accessToken: string;
  refreshToken: string;
  /** JSON text about the sign-in, from which the app repeats what a crash has reverted. */
  origin: string;
}

/** What a crash has reverted in the key-value store. */
export type LostChange =
  { kind: 'nothing' } | { kind: 'signOut' } | { kind: 'session'; session: Session };

const backup = createCrashCopyOf('session');

let changeCount = 0;

/**
 * Backs up the stored session. Call this after each change of it, also after its removal. Resolves
 * when the backup is on the disk.
 */
export function backUpSession(): Promise<void> {
  changeCount += 1;
  const session: { [Part in keyof Session]: string | null } = {
    accessToken: getToken(),
    refreshToken: getRefreshToken(),
    origin: SyncStorage.getItem(ORIGIN_KEY),
  };
  return backup.write(session.accessToken ? JSON.stringify(session) : null);
}

export const getSessionOrigin = (): string | null => SyncStorage.getItem(ORIGIN_KEY);

export function setSessionOrigin(origin: string | null): void {
  if (origin) SyncStorage.setItem(ORIGIN_KEY, origin);
  else SyncStorage.removeItem(ORIGIN_KEY);
}

/** Stores how the current session began, also in the backup. */
export function recordSessionOrigin(origin: string): void {
  setSessionOrigin(origin);
  void backUpSession();
}

/** Finds out what a crash has reverted: a sign-out, or a sign-in or token refresh. */
export async function readLostChange(): Promise<LostChange> {
  const countBefore = changeCount;
  const text = await backup.readNewer();
  // The session has changed in the meantime, so the stored one is newer than the backup.
  if (changeCount !== countBefore || text === undefined) return { kind: 'nothing' };
  if (text === null) return { kind: 'signOut' };
  const session = JSON.parse(text) as Session;
  // Without its origin, the sign-in cannot be repeated.
  const isComplete = Object.values(session).every(Boolean);
  return isComplete ? { kind: 'session', session } : { kind: 'nothing' };
}

/** Whether a session belongs to the stored user, so that it only has newer tokens. */
export function belongsToStoredUser({ origin }: Session): boolean {
  const { profile } = toRecord(toRecord(tryParse(origin)).reply);
  return toRecord(profile).uid === getUserId();
}
