import { createCrashSafeCopy } from '@/platform/durable-storage';
import { toObjectOrEmpty, toText, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import {
  getRefreshToken,
  getSessionSignInJson,
  getToken,
  storeSessionSignIn,
} from './storedTokens';

/*
 * Browsers write the key-value store to the disk only some seconds later, so a crash can revert a
 * sign-in, a token refresh or a sign-out. This file keeps a second copy of the session that
 * survives a crash.
 */

/**
 * The sign-in with which the session began. It is stored as JSON, so that the app can repeat it
 * after a crash. `UnfinishedSignIn` adds the fields that this file does not read.
 */
export interface SessionSignIn {
  reply: { profile: { uid: string } };
}

interface BackedUpSession {
  accessToken: string;
  refreshToken: string;
  /** The `SessionSignIn` as JSON. */
  origin: string;
}

/** What a crash has reverted in the key-value store. */
export type RevertedSessionChange =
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
    origin: getSessionSignInJson(),
  };
  return sessionBackup.write(session.accessToken ? JSON.stringify(session) : null);
}

/** Stores the `SessionSignIn` of the current session as JSON, also in the backup. */
export function recordSessionSignIn(signInJson: string): void {
  storeSessionSignIn(signInJson);
  void backUpSession();
}

/**
 * Parses a backup. Returns undefined if the backup lacks a value, because such a session cannot be
 * restored.
 */
function parseBackup(text: string): BackedUpSession | undefined {
  const fields = toObjectOrEmpty(tryParse(text));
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
export async function readRevertedSessionChange(): Promise<RevertedSessionChange> {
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
 * Whether a session from the backup belongs to the stored user. If so, the crash has reverted only
 * a token refresh, not a sign-in.
 */
export function isSessionOfStoredUser({ origin: signInJson }: BackedUpSession): boolean {
  const { reply } = toObjectOrEmpty(tryParse(signInJson)) as Partial<SessionSignIn>;
  const userId = reply?.profile?.uid;
  return !!userId && userId === getUserId();
}
