import { createCrashSafeBackupStorage } from '@/platform/durable-storage';
import { getStringOrEmpty, toObjectOrEmpty, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import { SyncStorage } from '../state/syncStorage';
import {
  getRefreshToken,
  getToken,
  readStoredSignInDetailsJson,
  SESSION_STORAGE_KEYS,
} from './storedTokens';

/*
 * Browsers write the key-value store to the disk only some seconds later. So a crash can revert the
 * stored session to an older state, and undo a sign-in, a token refresh or a sign-out. This file
 * keeps a second copy of the session, the backup, which survives a crash.
 */

const sessionBackup = createCrashSafeBackupStorage('session');

/**
 * Increases each time the stored session changes. If this happens while the backup is being read,
 * the backup is outdated.
 */
let changeCount = 0;

export type StoredSession = Record<keyof typeof SESSION_STORAGE_KEYS, string | null>;

/**
 * Stores the given values of the session, and removes those that are null. Keeps the order of
 * `changes`: a new session must store its access token last, because the user is signed in from then
 * on. Then updates the backup, and resolves when the backup is on the disk.
 */
export function changeStoredSession(changes: Partial<StoredSession>): Promise<void> {
  for (const [name, value] of Object.entries(changes)) {
    // `Object.entries` types the property names as `string`, so the cast restores their type.
    const key = SESSION_STORAGE_KEYS[name as keyof StoredSession];
    if (value) SyncStorage.setItem(key, value);
    else if (value !== undefined) SyncStorage.removeItem(key);
  }
  changeCount += 1;
  return sessionBackup.writeCopy(serializeStoredSession());
}

/** Returns the content of the backup, or null if nobody is signed in. */
function serializeStoredSession(): string | null {
  const accessToken = getToken();
  if (!accessToken) return null;
  // In the backup, the sign-in details are named "origin". Do not rename this field, because
  // installed apps have stored such backups.
  return JSON.stringify({
    accessToken,
    refreshToken: getRefreshToken(),
    origin: readStoredSignInDetailsJson(),
  });
}

interface BackedUpSession {
  accessToken: string;
  refreshToken: string;
  /** A `StoredSignInDetails` as JSON, to repeat a sign-in that was lost in a browser crash. */
  signInDetailsJson: string;
}

/**
 * Parses a backup. Returns undefined if a field is missing.
 *
 * Sessions from early versions of the app have no sign-in details. These sessions usually survive a
 * crash without the backup, because the server still accepts the previous refresh token.
 */
function parseBackup(text: string): BackedUpSession | undefined {
  const fields = toObjectOrEmpty(tryParse(text));
  const session: BackedUpSession = {
    accessToken: getStringOrEmpty(fields.accessToken),
    refreshToken: getStringOrEmpty(fields.refreshToken),
    signInDetailsJson: getStringOrEmpty(fields.origin),
  };
  return Object.values(session).every(Boolean) ? session : undefined;
}

/** The fields of a stored sign-in that this file reads. `UnfinishedSignIn` has all fields. */
export interface StoredSignInDetails {
  reply: { profile: { uid: string } };
}

function isOfSignedInUser({ signInDetailsJson }: BackedUpSession): boolean {
  const details = toObjectOrEmpty(tryParse(signInDetailsJson)) as Partial<StoredSignInDetails>;
  const userId = details.reply?.profile?.uid;
  return !!getToken() && !!userId && userId === getUserId();
}

/** The change to the stored session that a browser crash has undone. */
type ChangeLostInCrash =
  /** No change was lost, or the backup is unreadable, incomplete or outdated. */
  | { kind: 'nothing' }
  /** The same user is signed in, but the stored tokens or sign-in details are outdated. */
  | { kind: 'tokenRefresh'; session: BackedUpSession }
  /**
   * A sign-in was lost. If an older session is still stored, it had already ended before that
   * sign-in. So end the older session again before repeating the sign-in.
   */
  | { kind: 'signIn'; session: BackedUpSession }
  | { kind: 'signOut' };

/**
 * Finds out what a crash has undone, by comparing the stored session with the backup. If the stored
 * session changes while the backup is being read, resolves to "nothing".
 */
export async function readChangeLostInCrash(): Promise<ChangeLostInCrash> {
  const countBefore = changeCount;
  const newerBackup = await sessionBackup.readNewerCopy();
  if (!newerBackup || changeCount !== countBefore) return { kind: 'nothing' };
  if (newerBackup.value === null) return { kind: 'signOut' };
  const session = parseBackup(newerBackup.value);
  if (!session) return { kind: 'nothing' };
  return { kind: isOfSignedInUser(session) ? 'tokenRefresh' : 'signIn', session };
}
