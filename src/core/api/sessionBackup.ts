import { createCrashSafeCopy } from '@/platform/durable-storage';
import { getStringOrEmpty, toObjectOrEmpty, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import {
  getRefreshToken,
  getToken,
  readStoredSignInDetailsJson,
  storeOrRemoveSignInDetails,
} from './storedTokens';

/*
 * Browsers write the key-value store to the disk only some seconds later, so a crash can revert a
 * sign-in, a token refresh or a sign-out. This file keeps a second copy of the session that
 * survives a crash.
 */

/**
 * The sign-in that began the session. Stored as JSON, so that the app can repeat the sign-in if a
 * crash has reverted it. This type has only the fields that this file needs: `UnfinishedSignIn` is
 * the complete type.
 */
export interface StoredSignInDetails {
  reply: { profile: { uid: string } };
}

interface BackedUpSession {
  accessToken: string;
  refreshToken: string;
  /** The sign-in that began this session: a `StoredSignInDetails` as JSON. */
  origin: string;
}

/** What a crash has reverted in the key-value store. */
export type SignInOrSignOutLostInCrash =
  { kind: 'nothing' } | { kind: 'signOut' } | { kind: 'session'; session: BackedUpSession };

const sessionBackup = createCrashSafeCopy('session');

/** Counts the changes of the session, to detect a change while the backup is being read. */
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
    origin: readStoredSignInDetailsJson(),
  };
  return sessionBackup.write(session.accessToken ? JSON.stringify(session) : null);
}

/** Stores the `StoredSignInDetails` of the current session as JSON, also in the backup. */
export function storeAndBackUpSignInDetails(signInJson: string): void {
  storeOrRemoveSignInDetails(signInJson);
  void backUpSession();
}

/**
 * Parses a backup. Returns undefined if the backup lacks a value, because such a session cannot be
 * restored.
 */
function parseBackup(text: string): BackedUpSession | undefined {
  const fields = toObjectOrEmpty(tryParse(text));
  const session: BackedUpSession = {
    accessToken: getStringOrEmpty(fields.accessToken),
    refreshToken: getStringOrEmpty(fields.refreshToken),
    origin: getStringOrEmpty(fields.origin),
  };
  return Object.values(session).every(Boolean) ? session : undefined;
}

/**
 * Finds out whether a crash has reverted a change of the session, such as a sign-in. The backup of
 * the session still contains the change.
 */
export async function readSignInOrSignOutLostInCrash(): Promise<SignInOrSignOutLostInCrash> {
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
 * Whether the session from the backup belongs to the user who is signed in after a crash. If so,
 * the crash has undone only a token refresh, not a sign-in.
 */
export function isSessionOfStoredUser({ origin: signInJson }: BackedUpSession): boolean {
  const { reply } = toObjectOrEmpty(tryParse(signInJson)) as Partial<StoredSignInDetails>;
  const userId = reply?.profile?.uid;
  return !!userId && userId === getUserId();
}
