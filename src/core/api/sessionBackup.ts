import { createCrashSafeCopy } from '@/platform/durable-storage';
import { toRecord, toText, tryParse } from '../app/json';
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
   * JSON text that describes the sign-in, from `storeUnfinishedSignIn`. The app needs it to repeat
   * a sign-in that a crash has reverted. This file reads only the user's id from it.
   */
  origin: string;
}

/** What a crash has reverted in the key-value store. */
export type RevertedChange =
  { kind: 'nothing' } | { kind: 'signOut' } | { kind: 'session'; session: BackedUpSession };

const sessionBackup = createCrashSafeCopy('session');

/** The number of changes of the session since the app started. */
let changeCount = 0;

/**
 * Copies the stored session to the crash-safe backup. Call this after each change of the session,
 * and after its removal. Resolves when the backup is on the disk. Never rejects.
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

/**
 * Stores the description of the sign-in with which the session began, but not in the backup. Call
 * `storeTokens` or `backUpSession` right after this, so that the backup gets the description and
 * the new tokens together. If the tokens stay the same, use `recordSessionOrigin`.
 */
export function setSessionOriginWithoutBackup(origin: string | null): void {
  if (origin) SyncStorage.setItem(SESSION_ORIGIN_KEY, origin);
  else SyncStorage.removeItem(SESSION_ORIGIN_KEY);
}

/** Does the same as `setSessionOriginWithoutBackup`, and updates the backup. */
export function recordSessionOrigin(origin: string): void {
  setSessionOriginWithoutBackup(origin);
  void backUpSession();
}

/**
 * Returns the session in the text of a backup. Returns undefined if a value is missing, such as the
 * description of the sign-in, because such a session cannot be restored.
 */
function parseBackup(text: string): BackedUpSession | undefined {
  const fields = toRecord(tryParse(text));
  const session: BackedUpSession = {
    accessToken: toText(fields.accessToken),
    refreshToken: toText(fields.refreshToken),
    origin: toText(fields.origin),
  };
  return Object.values(session).every(Boolean) ? session : undefined;
}

/**
 * Resolves to the change of the session that a crash has reverted, such as a sign-in. Compares the
 * stored session with its backup to find it.
 */
export async function readRevertedChange(): Promise<RevertedChange> {
  const countBefore = changeCount;
  const text = await sessionBackup.readNewer();
  // If the session was changed while the backup was being read, the stored session is newer than
  // the backup, so there is nothing to restore.
  if (changeCount !== countBefore || text === undefined) return { kind: 'nothing' };
  if (text === null) return { kind: 'signOut' };
  const session = parseBackup(text);
  return session ? { kind: 'session', session } : { kind: 'nothing' };
}

/**
 * Returns the id of the user who signed in. The format is that of `UnfinishedSignIn`, which
 * `storeUnfinishedSignIn` writes. If the format changes, change this function, too. Otherwise, the
 * app would treat each session that it restores after a crash as that of another user.
 */
function readOriginUserId(origin: string): unknown {
  const signIn = toRecord(tryParse(origin));
  const reply = toRecord(signIn.reply);
  return toRecord(reply.profile).uid;
}

/**
 * Whether a session from the backup belongs to the stored user. If so, the crash has reverted only
 * a token refresh, not a sign-in.
 */
export function belongsToStoredUser({ origin }: BackedUpSession): boolean {
  const userId = readOriginUserId(origin);
  return !!userId && userId === getUserId();
}
